return require "parts/Monster" "Pebblet"
