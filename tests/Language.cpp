#include <cstdlib>

// Tests are made for an English phone, whatever this machine speaks. So are the programs that they start.
[[maybe_unused]] static const int s_IsSet = setenv("LC_ALL", "C.UTF-8", 1);
