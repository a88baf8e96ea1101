/*
 * Checks the pieces of a sweep that takes sites from high to low: the order of event keys, the
 * point between two arcs, the circle through three sites, and the tree that holds the arcs. The
 * first three are fed tables of values whose results can be worked out on paper. The tree test is
 * one story whose steps build on each other: a lone arc, two splits and a removal, with the whole
 * tree written out after each change.
 */
#include "client/diagrams/EventTree.h"
#include "client/diagrams/FloatPair.h"
#include "client/diagrams/SiteEvent.h"
#include "engine/base/Text.h"

#include <gmock/gmock.h>

#include <limits>

using namespace VoronoiQuillon;
using testing::ElementsAre;

namespace {

constexpr float Infinity = std::numeric_limits<float>::infinity(), NoNumber = std::numeric_limits<float>::quiet_NaN();

// Y is 0 in all of these events, so the heights that the sorted keys show can only come from
// GetDistanceToLine.
struct Event final : IEvent {
    float x, line;
    Event(float x, float line) : x(x), line(line) {}
    float X() const override { return x; }
    float Y() const override { return 0; }
    float GetDistanceToLine() const override { return line; }
};

}  // namespace

TEST(FloatComparer, PutsHighEventsFirstAndThoseToTheLeft) {
    std::vector<FloatPair> keys;
    for (const auto& [x, y] : std::vector<std::pair<float, float>>{
             {3, 4}, {2, 2}, {7, 2}, {0, 10}, {100, 9}, {NoNumber, 5}, {-1000, 5}, {0, NoNumber}, {0, -Infinity}, {5, Infinity}})
        keys.emplace_back(Event(x, y));
    // Sorting requires a strict weak order, so NaN needs a fixed place too: at one height a NaN x
    // comes before -1000, while a NaN height goes last, even after -Infinity.
    std::ranges::sort(keys, FloatComparer());
    std::string order;
    for (const FloatPair& key : keys)
        order += ToText(key.x) + "," + ToText(key.y) + " ";
    EXPECT_EQ(order, "5,Infinity 0,10 100,9 NaN,5 -1000,5 3,4 2,2 7,2 0,-Infinity 0,NaN ");
    const FloatComparer comparer;
    EXPECT_EQ(comparer.Compare(FloatPair(Event(1, 0.0f)), FloatPair(Event(1, -0.0f))), 0);
    EXPECT_EQ(comparer.Compare(FloatPair(Event(NoNumber, NoNumber)), FloatPair(Event(NoNumber, NoNumber))), 0);
}

TEST(Breakpoint, IsWhereTheLeftArcGivesWayToTheRightOne) {
    // With the line at 0, the arc of a site (a, b) is y = ((x - a)^2 + b^2) / 2b. For (0, 10) and
    // (4, 6) both arcs give about 5.0455 at x = -0.9545. They cross a second time at x = 20.9545,
    // which is the answer when left and right are swapped. In the last case one site is below the
    // line, so nothing meets and the point stays at 0, 0.
    const struct {
        Vector2 Left, Right;
        bool Meets;
        Vector2 At;
    } cases[] = {
        {{0, 10}, {4, 6}, true, {-0.9545f, 5.0455f}},
        {{4, 6}, {0, 10}, true, {20.9545f, 26.9545f}},
        {{0, 5}, {4, 5}, true, {2, 2.9f}},
        {{0, 10}, {4, -10}, false, {0, 0}},
    };
    for (const auto& [left, right, meets, at] : cases) {
        VectorNode leftSite(left), rightSite(right);
        TreeItem leftItem(&leftSite), rightItem(&rightSite);
        Breakpoint point(&leftItem, &rightItem);
        EXPECT_EQ(point.CalculateBreakpoint(0), meets);
        EXPECT_NEAR(point.getX(), at.x, 1e-3f);
        EXPECT_NEAR(point.getY(), at.y, 1e-3f);
    }
}

TEST(CircleEvent, IsTheCircleThroughThreeSites) {
    // The first centre, (3.5, 0.5), is sqrt(12.5) = 3.5355 away from each of its sites.
    // Breakpoints converge when the middle site is above the line through its neighbours and not
    // when it is below. Sites on one line have no circle and leave zeros, yet count as converging.
    const struct {
        Vector2 Left, Center, Right;
        bool Exists, Converges;
        Vector2 At;
        float Radius;
    } cases[] = {
        {{0, 0}, {3, 4}, {7, 1}, true, true, {3.5f, 0.5f}, 3.5355f},
        {{0, 0}, {1, 1}, {2, 0}, true, true, {1, 0}, 1},  // two sites at one height: computed in rotated coordinates
        {{0, 4}, {2, 1}, {5, 3}, true, false, {2.5f, 3.5f}, 2.5495f},
        {{0, 1}, {1, 0}, {2, 1}, true, false, {1, 1}, 1},
        {{0, 0}, {1, 1}, {2, 2}, false, true, {0, 0}, 0},
        {{1, 0}, {1, 5}, {1, 9}, false, true, {0, 0}, 0},
    };
    for (const auto& [left, center, right, exists, converges, at, radius] : cases) {
        VectorNode sites[] = {VectorNode(left), VectorNode(center), VectorNode(right)};
        TreeItem items[] = {TreeItem(&sites[0]), TreeItem(&sites[1]), TreeItem(&sites[2])};
        CircleEvent circle(&items[0], &items[1], &items[2]);
        EXPECT_EQ(circle.CalculateCircle(), exists);
        EXPECT_EQ(CircleEvent::DoBreakpointsConverge(circle), converges);
        EXPECT_NEAR(circle.X(), at.x, 1e-4f);
        EXPECT_NEAR(circle.Y(), at.y, 1e-4f);
        EXPECT_NEAR(circle.GetR(), radius, 1e-4f);
        // The event is due at the lowest point of the circle, in the first case at 0.5 - 3.5355 =
        // -3.0355.
        EXPECT_NEAR(circle.GetDistanceToLine(), at.y - radius, 1e-4f);
    }
}

// `walk` writes the tree from left to right: each arc as the x of its site, and each point between two arcs as "|".
TEST(EventTree, KeepsItsOrderWhileArcsComeAndGo) {
    EventTree tree;
    // Tree items get raw pointers to the sites, so each site has its own allocation and stays put
    // when the vector grows.
    std::vector<std::unique_ptr<VectorNode>> sites;
    const auto add = [&](float x, float y) {
        sites.push_back(std::make_unique<VectorNode>(x, y));
        return tree.Make<TreeItem>(sites.back().get());
    };
    const auto walk = [&tree] {
        std::string forth, back;
        const auto name = [](const TreeNode* node) { return node->RChild() ? std::string("|") : ToText(node->GetX()); };
        TreeNode* end = tree.GetRoot();
        while (end->LChild())
            end = end->LChild();
        TreeNode* last = end;
        for (const TreeNode* node = end; node; node = EventTree::GetNext(node)) {
            forth += name(node);
            last = const_cast<TreeNode*>(node);
        }
        // Going back puts each name in front, so a link that is broken in one direction makes the
        // two texts differ.
        for (const TreeNode* node = last; node; node = EventTree::GetPrevious(node))
            back = name(node) + back;
        EXPECT_EQ(forth, back);
        return forth;
    };

    LeafNode* const first = tree.Make<LeafNode>(add(0, 10));
    tree.SetRoot(first);
    EXPECT_EQ(EventTree::GetNext(first), nullptr);
    EXPECT_EQ(EventTree::GetPreviousLeaf(first), nullptr);
    // Both outer arcs now belong to the site at 0, so there are no three different sites and no
    // circle is found.
    EXPECT_TRUE(tree.InsertNewSiteEvent(first, add(4, 6)).empty());
    EXPECT_EQ(walk(), "0|4|0");
    // The arc to the right of 4. The next split keeps this node as the piece between 4 and 9,
    // which is the arc that the circle found there will remove.
    LeafNode* const rest = EventTree::GetNextLeaf(EventTree::GetNextLeaf(first));
    const std::vector<CircleEvent*> found = tree.InsertNewSiteEvent(rest, add(9, 5));
    EXPECT_EQ(walk(), "0|4|0|9|0");
    EXPECT_EQ(EventTree::GetNextLeaf(tree.GetRoot()), EventTree::GetNextLeaf(first));
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0]->GetCenterLeafNode(), rest);
    EXPECT_EQ(rest->GetDisappearEvent(), found[0]);

    // Without the arc between them, 4 and 9 become neighbours, and their new point brings half
    // edges 4 and 5. One ends at the circle that removed the arc, the other is still open.
    tree.RemoveNode(found[0], EventTree::GetPreviousLeaf(rest), rest, EventTree::GetNextLeaf(rest));
    EXPECT_EQ(walk(), "0|4|9|0");
    EXPECT_EQ(tree.halfEdges.size(), 6u);
    EXPECT_EQ(tree.halfEdges[4]->GetTarget(), found[0]);
    EXPECT_EQ(tree.halfEdges[5]->GetTarget(), nullptr);
    // A leaf knows the point to its right. For the last leaf both sides of the comparison are
    // null.
    for (const TreeNode* node = first; node; node = EventTree::GetNextLeaf(node))
        EXPECT_EQ(static_cast<const LeafNode*>(node)->GetBreakpointNode(), EventTree::GetNext(node));
}
