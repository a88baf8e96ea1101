return require "parts/Person".Model "Traveller"
