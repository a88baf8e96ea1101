#pragma once

#include <string_view>

// Where a phone's own messages would be shown. The platform has none to show.
class NativeMessageStub {
public:
    static void ShowMessage(std::string_view, std::string_view) {}
};
