return require("parts/Furniture").Shelf()
