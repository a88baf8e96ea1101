/*
 * Builds diagrams from lists of sites and checks the corners, the edges and what happens to the
 * sites themselves. The generator works on the caller's own list: it removes repeated sites from
 * it, and Rebuild picks up whatever the list holds by then. CreateDiagram makes the first diagram,
 * and afterwards a site leads to its cell through halfEdge, Next and Twin. Small diagrams are
 * compared with exact corners, and random ones with a plain search for the nearest site.
 */
#include "client/diagrams/VoronoiGenerator.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "tests/Fuzz.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <random>

using namespace VoronoiQuillon;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

VoronoiGenerator::Sites SitesAt(const std::vector<Vector2>& places) {
    VoronoiGenerator::Sites sites;
    for (const Vector2& place : places)
        sites.push_back(std::make_shared<VectorNode>(place));
    return sites;
}

// Writes the corners in the order in which the generator holds them, so the expectations fix that
// order as well. Ends given to open edges are in the list too.
std::vector<std::string> Corners(VoronoiGenerator& generator) {
    std::vector<std::string> corners;
    for (const CircleEvent* corner : generator.GetAllCircleEvents())
        corners.push_back(ToText(corner->X()) + "," + ToText(corner->Y()));
    return corners;
}

double Apart(double x, double y, const VectorNode& site) { return std::hypot(x - site.x(), y - site.y()); }

// Looks at every site without using the diagram, so it can serve as an independent check. An empty
// list gives 1e30.
double NearestFrom(double x, double y, const VoronoiGenerator::Sites& sites) {
    double nearest = 1e30;
    for (const auto& site : sites)
        nearest = std::min(nearest, Apart(x, y, *site));
    return nearest;
}

}  // namespace

TEST(VoronoiGenerator, FindsTheCornersOfSmallDiagrams) {
    // Open edges end 10000 to the side of the middle between their two sites. For (0, 10) and (4,
    // 0) that middle is (2, 5) and the slope is 0.4, so x = 10002 gives y = 5 + 4000 = 4005. An
    // upright edge has no slope and ends at 9000000 and -1000 instead. With three sites, the real
    // corner comes first and the open ends follow.
    const struct {
        std::vector<Vector2> Sites;
        std::vector<std::string> Corners;
    } cases[] = {
        {{}, {}},
        {{{3, 4}}, {}},
        {{{0, 10}, {4, 0}}, {"-9998,-3995", "10002,4005"}},
        {{{0, 10}, {-8, 1}, {7, -2}}, {"-0.009433976,1.95283", "-10004,8894.389", "-10000.5,-50000.5", "10003.5,5837.333"}},
        {{{0, 0}, {4, 0}}, {"2,9000000", "2,-1000"}},
        {{{-5, 0}, {5, 0}, {0, -10}}, {"0,9000000", "0,-1000"}},  // the third is exactly below the point between the others
    };
    for (const auto& [places, corners] : cases) {
        VoronoiGenerator::Sites sites = SitesAt(places);
        VoronoiGenerator generator(sites);
        generator.CreateDiagram();
        EXPECT_EQ(Corners(generator), corners);
    }
}

TEST(VoronoiGenerator, EndsTheEdgesThatNothingEnds) {
    VoronoiGenerator::Sites sites = SitesAt({{0, 0}, {4, 0}});
    VoronoiGenerator generator(sites);
    // Must come before CreateDiagram, which ends the open edges. For this upright edge the value
    // becomes the y of the lower end.
    generator.SetOpenEdgeLength(-50);
    generator.CreateDiagram();
    const HalfEdge* edge = sites[0]->halfEdge;
    EXPECT_EQ(edge->GetTarget()->Y(), 9000000);
    EXPECT_EQ(edge->Twin()->GetTarget()->Y(), -50);
    EXPECT_EQ(sites[1]->halfEdge, edge->Twin());

    // Moving a site changes nothing until Rebuild. The result equals that of the sites (0, 10) and
    // (4, 0), so the third coordinate plays no part.
    sites[0]->SetPosition({0, 10, 7});
    generator.Rebuild();
    EXPECT_THAT(Corners(generator), ElementsAre("-9998,-3995", "10002,4005"));
    generator.CreateDiagram();  // no events are left: only ends the open edges once more
    EXPECT_EQ(generator.GetAllCircleEvents().size(), 4u);
    EXPECT_EQ(sites[0]->halfEdge->GetTarget(), generator.GetAllCircleEvents()[0]);
}

TEST(VoronoiGenerator, TakesSitesAtOnePlaceForOneInTheVeryListOfItsCaller) {
    VoronoiGenerator::Sites sites = SitesAt({{1, 1}, {1, 1}, {6, 2}});
    // Own references keep both sites alive for the checks, since the generator's constructor takes
    // the second one out of the list.
    const auto first = sites[0], second = sites[1];
    VoronoiGenerator generator(sites);
    EXPECT_THAT(sites, ElementsAre(first, testing::Ne(second)));
    generator.CreateDiagram();
    EXPECT_EQ(second->halfEdge, nullptr);
    EXPECT_NE(first->halfEdge, nullptr);
}

// When sites are on one circle, events may fall together, and Rebuild throws. The next diagram is whole all the same.
TEST(VoronoiGenerator, SaysWhenEventsFallTogetherAndBeginsAnewAfterThat) {
    // All positions in this test are whole points at distance 5 from the origin, such as 3 and 4,
    // so one circle passes through any of them.
    VoronoiGenerator::Sites sites = SitesAt({{0, 5}, {-4, 3}, {4, -3}, {3, -4}});
    VoronoiGenerator generator(sites);
    bool hasFailed = false;
    // The seed is fixed and std::mt19937 gives the same numbers everywhere, so the same diagram
    // fails each time.
    std::mt19937 random(1);
    for (int i = 0; i < 2000 && !hasFailed; ++i) {
        constexpr Vector2 OnCircle[] = {
            {0, 5}, {0, -5}, {5, 0}, {-5, 0}, {3, 4}, {-3, 4}, {3, -4}, {-3, -4}, {4, 3}, {-4, 3}, {4, -3}, {-4, -3}};
        // The assignment replaces the content of the list that the generator already refers to.
        // The six empty places just set the number of sites, and positions may repeat.
        for (const auto& site : sites = SitesAt({{}, {}, {}, {}, {}, {}}))
            site->SetPosition(OnCircle[random() % std::size(OnCircle)]);
        try {
            generator.Rebuild();
        } catch (const KeyError&) {
            hasFailed = true;
        }
    }
    EXPECT_TRUE(hasFailed);
    // The same generator is used on purpose: nothing of the diagram that was given up halfway may
    // show in the next one.
    sites = SitesAt({{0, 10}, {4, 0}});
    generator.Rebuild();
    EXPECT_THAT(Corners(generator), ElementsAre("-9998,-3995", "10002,4005"));
}

// Sites can outlive their diagram, and mustn't point to its edges then.
TEST(VoronoiGenerator, TakesTheEdgesFromTheSitesWhenItGoes) {
    VoronoiGenerator::Sites sites = SitesAt({{0, 10}, {-8, 1}, {7, -2}});
    // Copies the pointers, so that the site erased from the list below can still be looked at.
    const VoronoiGenerator::Sites kept = sites;
    {
        VoronoiGenerator generator(sites);
        generator.CreateDiagram();
        sites.erase(sites.begin());
        generator.Rebuild();
        // The erased site is no longer in the list, yet Rebuild has to clear its pointer, as the
        // edges of the earlier diagram are gone.
        EXPECT_EQ(kept[0]->halfEdge, nullptr);
        EXPECT_NE(kept[1]->halfEdge, nullptr);

        VoronoiGenerator::Sites same = kept;
        VoronoiGenerator second(same);  // over the sites of another generator
        second.CreateDiagram();
        // The sites now lead into the newer diagram, so each edge must end at one of its events.
        // The walk relies on Next giving null after the last edge.
        for (const HalfEdge* edge = kept[1]->halfEdge; edge; edge = edge->Next())
            EXPECT_THAT(second.GetAllCircleEvents(), testing::Contains(edge->GetTarget()));
    }
    for (const auto& site : kept)
        EXPECT_EQ(site->halfEdge, nullptr);
}

// The middle of each edge is equally far from the sites of the two cells that the edge divides, and no other site is nearer.
TEST(VoronoiGenerator, DividesThePlaneByTheNearestSite) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    std::uniform_real_distribution<float> anywhere(-50, 50);
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 300);
    int diagrams = 0, whole = 0;
    for (int round = 0; round < rounds; ++round) {
        // The other sites stay at or below 50, so the sweep begins with one site that shares its
        // height with no other. Together with it there are 4 to 63 sites.
        std::vector<Vector2> places{{anywhere(random), 60}};  // the highest site, alone in its row
        for (int count = 3 + static_cast<int>(random() % 60); count; --count) {
            const float x = anywhere(random);
            places.push_back({x, anywhere(random)});
        }
        VoronoiGenerator::Sites sites = SitesAt(places);
        VoronoiGenerator generator(sites);
        try {
            generator.CreateDiagram();
        } catch (const KeyError&) {
            // Events that fall together are allowed here but must stay rare, which the last check
            // of the test sees to.
            continue;
        }
        ++diagrams;
        int wrong = 0;
        for (const auto& site : sites) {
            EXPECT_NE(site->halfEdge, nullptr);
            for (const HalfEdge* edge = site->halfEdge; edge; edge = edge->Next()) {
                ASSERT_EQ(edge->GetFace(), site.get());
                ASSERT_EQ(edge->Twin()->Twin(), edge);
                const CircleEvent *const from = edge->Twin()->GetTarget(), *const to = edge->GetTarget();
                ASSERT_TRUE(from && to);
                // Adding as double avoids rounding the sum to a float before it is halved.
                const double x = (double(from->X()) + to->X()) / 2, y = (double(from->Y()) + to->Y()) / 2;
                // An edge with one open end reaches about 10000 out, so its middle is some 5000
                // away and is left out.
                if (std::hypot(x, y) > 500)
                    continue;  // so far out, floats are too inexact
                // If the distances to both sites equal the smallest distance of all, then the two
                // are equally far and no other site is nearer.
                const double nearest = NearestFrom(x, y, sites);
                wrong +=
                    std::fabs(Apart(x, y, *site) - nearest) > 0.05 || std::fabs(Apart(x, y, *edge->Twin()->GetFace()) - nearest) > 0.05;
            }
        }
        whole += wrong == 0;
    }
    EXPECT_EQ(whole, diagrams);
    // Of 300 rounds at least 297 must give a diagram, so the check above can't pass merely because
    // most rounds were skipped.
    EXPECT_GE(diagrams, rounds * 0.99);
}
