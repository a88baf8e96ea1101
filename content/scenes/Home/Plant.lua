return require("parts/Furniture").Plant()
