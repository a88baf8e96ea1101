return require("parts/Furniture").Seat(4)
