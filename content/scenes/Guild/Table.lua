return require("parts/Furniture").Table(4.4, 1.2, "#4f6fb5")
