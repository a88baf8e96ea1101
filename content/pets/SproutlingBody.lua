return require "parts/Model".Plain "monsters/SproutlingBody"
