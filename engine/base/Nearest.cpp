#include "engine/base/Nearest.h"

#include "engine/base/Text.h"

#include <algorithm>
#include <utility>

namespace {

// How many letters have to change to make one name of the other.
std::size_t Distance(std::string_view a, std::string_view b) {
    std::vector<std::size_t> row(a.size() + 1);
    for (std::size_t i = 0; i <= a.size(); ++i)
        row[i] = i;
    for (std::size_t j = 1; j <= b.size(); ++j) {
        std::size_t diagonal = std::exchange(row[0], j);
        for (std::size_t i = 1; i <= a.size(); ++i) {
            const bool differ = !EqualsIgnoringCase(a.substr(i - 1, 1), b.substr(j - 1, 1));
            diagonal = std::exchange(row[i], std::min({row[i] + 1, row[i - 1] + 1, diagonal + differ}));
        }
    }
    return row.back();
}

}  // namespace

std::string_view Nearest(std::string_view written, const std::vector<std::string_view>& names) {
    std::string_view nearest;
    std::size_t least = 2 * (written.size() / 3 + 2);
    const std::size_t lastWord = written.find_last_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
    // Behind a "_" it is only what all of a kind have: "Shop_Panel", "Mail_Panel".
    const bool saysWhat = lastWord != written.npos && lastWord > 0 && written[lastWord - 1] != '_';
    const std::string_view ending = saysWhat ? written.substr(lastWord) : written;
    for (const std::string_view name : names) {
        const std::string_view bare = name.starts_with("m_") && !written.starts_with("m_") ? name.substr(2) : name;
        // "LocalPosition" is nearer to "AnchoredPosition" than to "LocalRotation", but two letters are nearer still.
        const std::size_t distance = std::min<std::size_t>(2 * Distance(written, bare), bare.ends_with(ending) ? 5 : written.npos);
        if (distance < least) {
            least = distance;
            nearest = name;
        }
    }
    return nearest;
}

std::string DidYouMean(std::string_view written, const std::vector<std::string_view>& names) {
    if (const std::string_view nearest = Nearest(written, names); !nearest.empty())
        return "; did you mean " + std::string(nearest) + "?";
    if (names.size() > 60)
        return "";
    std::string all;
    for (const std::string_view name : names)
        all += (all.empty() ? "; it has " : ", ") + std::string(name);
    return all;
}
