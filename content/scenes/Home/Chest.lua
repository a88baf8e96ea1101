return require("parts/Furniture").Chest()
