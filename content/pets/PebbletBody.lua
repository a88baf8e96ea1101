return require "parts/Model".Plain "monsters/PebbletBody"
