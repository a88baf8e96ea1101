return require "parts/Person".Model "Baker"
