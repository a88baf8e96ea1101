/*
 * Compares dotted versions number by number, so that 1.10.0 ranks above 1.9.5; the lenient
 * comparison first rewrites both texts and then uses the strict one.
 */
#include "client/config/VersionText.h"

#include "engine/base/AnyValue.h"
#include "engine/base/Text.h"

#include <string>
#include <vector>

namespace {

// Turns "1.x.3" into "1.0.3", so that the strict comparison can read each part.
std::string WithNumbersAlone(std::string_view version) {
    std::string numbers;
    for (const std::string& part : Split(version, '.'))
        numbers += (numbers.empty() ? "" : ".") + ToText(ParseInt32(part).value_or(0));
    return numbers;
}

}  // namespace

int CompareVersions(std::string_view a, std::string_view b, int parts) {
    const std::vector<std::string> partsOfA = Split(a, '.'), partsOfB = Split(b, '.');
    const auto compare = [](auto left, auto right) { return (left > right) - (left < right); };
    for (std::size_t i = 0; static_cast<int>(i) < parts; ++i) {
        // With three parts, "1.2" against "1.2.0" runs out at the third and gives -1; with two
        // parts the result is 0.
        if (i >= partsOfA.size() || i >= partsOfB.size())
            return compare(partsOfA.size(), partsOfB.size());
        if (const int result = compare(ToInt32(partsOfA[i]), ToInt32(partsOfB[i])))
            return result;
    }
    return 0;
}

int CompareVersionTexts(std::string_view a, std::string_view b, int parts) {
    return CompareVersions(WithNumbersAlone(a), WithNumbersAlone(b), parts);
}
