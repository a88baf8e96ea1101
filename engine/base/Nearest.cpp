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
    std::size_t least = written.size() / 3 + 2;
    const std::size_t lastWord = written.find_last_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
    const std::string_view ending = lastWord == written.npos ? written : written.substr(lastWord);
    for (const std::string_view name : names) {
        const std::string_view bare = name.starts_with("m_") && !written.starts_with("m_") ? name.substr(2) : name;
        // "LocalPosition" is nearer to "AnchoredPosition" than to "LocalRotation".
        const std::size_t distance = std::min<std::size_t>(Distance(written, bare), bare.ends_with(ending) ? 2 : written.npos);
        if (distance < least) {
            least = distance;
            nearest = name;
        }
    }
    return nearest;
}
