return require "parts/Person".Model "Gardener"
