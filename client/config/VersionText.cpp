#include "client/config/VersionText.h"

#include "client/scripting/Util.h"

namespace {

std::string WithNumbersAlone(std::string_view version) {
    std::string numbers;
    for (const std::string& part : Split(version, '.'))
        numbers += (numbers.empty() ? "" : ".") + ToText(ParseInt32(part).value_or(0));
    return numbers;
}

}  // namespace

int CompareVersionTexts(std::string_view a, std::string_view b, int parts) {
    return Util::VersionCompare(WithNumbersAlone(a), WithNumbersAlone(b), parts);
}
