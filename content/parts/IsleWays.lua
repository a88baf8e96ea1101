-- The ways round the isle, one for each person in lua/Neighbors/People.lua: x and z of each corner. They are painted on the
-- ground, and the scene has an object for each corner, by which scripts know them.
return {
    {{4, 1}, {-4, -1}, {-6, -6}, {0, -9}, {7, -8}, {10, -3}},
    {{-4, -1}, {-6, -6}, {-11, -4}, {-14, 2}, {-11, 6.5}, {-5, 6}},
    {{-14, 2}, {-11, -4}, {-13, -9}, {-19, -7}, {-20, -1}},
    {{10, -3}, {17, -5}, {21, 0}, {16, 4.6}, {9, 6}, {4, 1}},
    {{-5, 6}, {-1, 10.5}, {6, 10.5}, {9, 6}, {4, 1}, {-4, -1}},
}
