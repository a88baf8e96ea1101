return require("parts/Model").Plain("scenes/Clearing/TreeMesh", 0.42)
