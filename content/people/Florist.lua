return require "parts/Person".Model "Florist"
