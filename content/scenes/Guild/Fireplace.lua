return require("parts/Furniture").Fireplace(3.4)
