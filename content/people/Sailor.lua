return require "parts/Person".Model "Sailor"
