return require "parts/Person".Model "Smith"
