return require "parts/Monster"("Bloomling", "Sproutling")
