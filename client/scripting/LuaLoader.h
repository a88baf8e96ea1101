#pragma once

// Where scripts come from.
class LuaLoader {
public:
    static constexpr bool is64 = sizeof(void*) == 8;  // chooses the packs whose names end in "_64"
};
