/*
 * Runs the same random additions, removals and clearings on HashStringSet and on std::set, and
 * checks PrimeTable against fixed numbers. Each answer is compared at once, so a difference shows
 * in the round where it arises. The operations depend only on the seed, so a failing run can be
 * repeated.
 */
#include "client/words/HashStringSet.h"

#include "client/words/PrimeTable.h"
#include "tests/Fuzz.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <random>
#include <set>

// Fills a set with texts of the letters A, a, B and b. Many of them have the same hash, such as "Aa" and "BB".
TEST(HashStringSet, HoldsWhatWasAddedAndNotRemoved) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const auto number = [&random](int most) { return std::uniform_int_distribution(0, most)(random); };
    const auto text = [&number] {
        // At most four letters out of four kinds make 1 + 4 + 16 + 64 + 256 = 341 texts, the empty
        // one among them, so repeated additions and successful removals are both frequent.
        std::u16string letters(number(4), ' ');
        std::ranges::generate(letters, [&] { return u"AaBb"[number(3)]; });
        return letters;
    };
    HashStringSet set;
    std::set<std::u16string, std::less<>> expected;
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 20'000); round; --round) {
        const std::u16string one = text();
        SCOPED_TRACE(round);
        // For a thousand rounds, most texts are added, and for the next thousand, most are removed.
        if (number(9) < (round / 1000 % 2 ? 7 : 3))
            ASSERT_EQ(set.Add(one), expected.insert(one).second);
        else
            ASSERT_EQ(set.Remove(one), expected.erase(one) > 0);
        if (number(2000) == 0) {
            set.Clear();
            expected.clear();
        }
        const std::u16string other = text();
        ASSERT_EQ(set.Contains(other), expected.contains(other));
        // The start can equal the size; the length is then 0, and the part is the empty text.
        const int size = static_cast<int>(other.size()), start = number(size), length = number(size - start);
        ASSERT_EQ(set.Contains(other, start, length), expected.contains(other.substr(start, length)));
    }
}

TEST(PrimeTable, GivesAPrimeThatIsLargeEnough) {
    constexpr int Largest = std::numeric_limits<int>::max();
    // A result needn't be the next prime: 4 gives 7, though 5 is prime too.
    const std::pair<int, int> cases[] = {
        {-5, 3},
        {0, 3},
        {3, 3},
        {4, 7},
        {2 * 431, 919},
        {7199369, 7199369},
        {7199370, 7199371},
        {7199371, 7199371},
        {2147483588, 2147483629},
        {Largest - 1, Largest - 1},
        {Largest, Largest}};
    for (const auto& [wanted, prime] : cases)
        EXPECT_EQ(PrimeTable::GetPrime(wanted), prime) << wanted;
    for (const int prime : {2, 3, 97, Largest})
        EXPECT_TRUE(PrimeTable::IsPrime(prime)) << prime;
    // The square of the prime 46337 still fits into an int, and only a search that reaches the
    // root itself finds its divisor.
    for (const int other : {-7, 0, 1, 4, 9, 25, 49, 46337 * 46337})
        EXPECT_FALSE(PrimeTable::IsPrime(other)) << other;
}
