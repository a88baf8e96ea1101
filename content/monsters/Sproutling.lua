return require "parts/Monster" "Sproutling"
