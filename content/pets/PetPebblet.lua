return require "parts/Pet" "Pebblet"
