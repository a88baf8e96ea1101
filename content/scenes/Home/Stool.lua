return require("parts/Furniture").Seat(0.5)
