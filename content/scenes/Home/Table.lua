return require("parts/Furniture").Table(1.7, 1.1, "#fff3dc")
