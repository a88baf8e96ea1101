return require "parts/Person".Model "Scholar"
