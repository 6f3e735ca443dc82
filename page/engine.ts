document.querySelector('canvas')!.dataset.state = 'waiting for the engine'
