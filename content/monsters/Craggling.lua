return require "parts/Monster"("Craggling", "Pebblet")
