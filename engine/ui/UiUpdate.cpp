#include "engine/ui/UiUpdate.h"

#include "engine/log/Log.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutGroup.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// Groups that always change one another would never let a pass end.
constexpr int MaxRounds = 100;

std::vector<Ref<LayoutGroup>> s_Groups;
std::vector<Ref<Graphic>> s_Graphics;

int DepthOf(const LayoutGroup& group) {
    int depth = 0;
    for (const SceneObject* above = group.GetSceneObject().Parent(); above; above = above->Parent())
        ++depth;
    return depth;
}

}  // namespace

void UiUpdate::Add(LayoutGroup& group) { s_Groups.emplace_back(&group); }
void UiUpdate::Add(Graphic& graphic) { s_Graphics.emplace_back(&graphic); }

void UiUpdate::Run() {
    RunLayout();
    // A graphic that is marked while meshes are made waits for the next pass, unless its turn in this one is still to come.
    for (const Ref<Graphic>& graphic : std::exchange(s_Graphics, {}))
        if (graphic)
            graphic->BringUpToDate();
    CanvasTree::UpdateAll();
}

// Outer groups first: they give the inner ones their sizes.
void UiUpdate::RunLayout() {
    Canvas::FollowScreens();
    for (int round = 0; !s_Groups.empty(); ++round) {
        if (round == MaxRounds) {
            Log::Warning("Layout groups keep changing one another; the rest is left for the next frame.");
            return;
        }
        std::vector<std::pair<int, Ref<LayoutGroup>>> groups;
        for (const Ref<LayoutGroup>& group : std::exchange(s_Groups, {}))
            if (group) {
                group->m_IsListed = false;
                if (group->IsActiveAndEnabled())
                    groups.emplace_back(DepthOf(*group), group);
            }
        std::ranges::sort(groups, {}, [](const auto& group) { return std::pair(group.first, group.second.Id()); });
        for (const auto& [depth, group] : groups) {
            if (!group)
                continue;
            try {
                group->Arrange();
            } catch (...) {
                Lifecycle::ReportError(*group, "Arrange");
            }
        }
    }
}
