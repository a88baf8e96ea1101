return require "parts/Model".Plain "scenes/Clearing/TreeMesh"
