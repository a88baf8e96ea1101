return require("parts/Furniture").Fireplace(2.2)
