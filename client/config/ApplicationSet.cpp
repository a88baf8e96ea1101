/*
 * Builds the key for one build: "game" with version code 12 becomes "game@12".
 */
#include "client/config/ApplicationSet.h"

#include "engine/base/Text.h"
#include "engine/device/Device.h"

std::string BuildKeyOf(std::string_view application) { return std::string(application) + "@" + ToText(Device::Profile().VersionCode); }
