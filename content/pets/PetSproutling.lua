return require "parts/Pet" "Sproutling"
