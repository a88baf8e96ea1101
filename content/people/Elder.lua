return require "parts/Person".Model "Elder"
