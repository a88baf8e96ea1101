#include "engine/base/Nearest.h"

#include "engine/base/Text.h"

#include <algorithm>
#include <utility>

namespace {

// Returns how many letters have to be inserted, removed, replaced, or swapped with their neighbour to make one name of the
// other. Ignores case.
std::size_t Distance(std::string_view a, std::string_view b) {
    const auto isSame = [&](std::size_t i, std::size_t j) { return EqualsIgnoringCase(a.substr(i - 1, 1), b.substr(j - 1, 1)); };
    std::vector<std::size_t> row(a.size() + 1), last, before;
    for (std::size_t i = 0; i <= a.size(); ++i)
        row[i] = i;
    for (std::size_t j = 1; j <= b.size(); ++j) {
        before = std::exchange(last, row);
        row[0] = j;
        for (std::size_t i = 1; i <= a.size(); ++i) {
            row[i] = std::min({last[i] + 1, row[i - 1] + 1, last[i - 1] + !isSame(i, j)});
            if (i > 1 && j > 1 && isSame(i, j - 1) && isSame(i - 1, j))
                row[i] = std::min(row[i], before[i - 2] + 1);
        }
    }
    return row.back();
}

}  // namespace

std::string_view Nearest(std::string_view written, const std::vector<std::string_view>& names) {
    // The time for a comparison grows with the product of both lengths, and scripts may ask for names of millions of letters.
    constexpr std::size_t Longest = 200;
    std::string_view nearest;
    if (written.size() > Longest)
        return nearest;
    std::size_t least = 2 * (written.size() / 3 + 2);
    const std::size_t lastWord = written.find_last_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
    // A last word after a "_" only tells the kind, as in "Shop_Panel" and "Mail_Panel", so it doesn't help to find the name.
    const bool saysWhat = lastWord != written.npos && lastWord > 0 && written[lastWord - 1] != '_';
    const std::string_view ending = saysWhat ? written.substr(lastWord) : written;
    // A last word that several names have doesn't help either: "BattleCtrl", "LevelCtrl".
    const bool saysWhich = std::ranges::count_if(names, [&](std::string_view name) { return name.ends_with(ending); }) == 1;
    for (const std::string_view name : names) {
        if (name.size() > Longest)
            continue;
        const std::string_view bare = name.starts_with("m_") && !written.starts_with("m_") ? name.substr(2) : name;
        // The same last word counts like two and a half wrong letters: "LocalPosition" is nearer to "AnchoredPosition"
        // than to "LocalRotation", but a name with two wrong letters is nearer still.
        const std::size_t distance =
            std::min<std::size_t>(2 * Distance(written, bare), saysWhich && bare.ends_with(ending) ? 5 : written.npos);
        if (distance < least) {
            least = distance;
            nearest = name;
        }
    }
    return nearest;
}

static std::string DidYouMean(std::string_view nearest) { return nearest.empty() ? "" : "; did you mean " + std::string(nearest) + "?"; }

std::string DidYouMean(std::string_view written, const std::vector<std::string_view>& names) {
    const std::string_view nearest = Nearest(written, names);
    if (!nearest.empty() || names.size() > 60)
        return DidYouMean(nearest);
    std::string all;
    for (const std::string_view name : names)
        all += (all.empty() ? "; it has " : ", ") + std::string(name);
    return all;
}

std::string DidYouMeanVariable(std::string_view written, std::vector<std::string_view> names) {
    std::erase_if(names, [written](std::string_view name) { return name.size() > written.size() + 2; });
    std::ranges::sort(names);  // Nearest returns the first of equally near names: unsorted, that would depend on a Lua table's order
    return DidYouMean(Nearest(written, names));
}
