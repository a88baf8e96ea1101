#include "client/config/ApplicationSet.h"

#include "client/scripting/Util.h"

std::string BuildKeyOf(std::string_view application) {
    return std::string(application) + "@" + Util::GetVersionCodeOrBuildNumber();
}
