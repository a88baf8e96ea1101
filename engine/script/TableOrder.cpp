#include "engine/script/TableOrder.h"

#include <cstdlib>
#include <fstream>
#include <string>
#include <vector>

#include <sys/personality.h>
#include <unistd.h>

void TableOrder::KeepAddresses() {
    const int present = ::personality(0xffffffff);
    if (present == -1 || (present & ADDR_NO_RANDOMIZE) || ::personality(present | ADDR_NO_RANDOMIZE) == -1)
        return;
    std::ifstream commandLine("/proc/self/cmdline");
    std::vector<std::string> arguments;
    for (std::string argument; std::getline(commandLine, argument, '\0');)
        arguments.push_back(argument);
    std::vector<char*> pointers;
    for (std::string& argument : arguments)
        pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    ::execv("/proc/self/exe", pointers.data());  // returns only when it fails
}

// The LuaJIT that CMakeLists.txt builds looks for this variable when it needs random bytes.
void TableOrder::KeepTheSame() { ::setenv("LUA_FIXED_SEED", "1", 1); }
