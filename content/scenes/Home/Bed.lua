return require("parts/Furniture").Bed "#7fb0c9"
