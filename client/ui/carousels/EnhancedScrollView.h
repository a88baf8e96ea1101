#pragma once

#include "client/ui/carousels/ScrollViewItem.h"
#include "engine/script/Callback.h"

#include <memory>
#include <string>
#include <vector>

class FGPanRecognizer;
class FGTapRecognizer;

// A ring of pages that stands in the scene, before the main camera. The page nearest to the camera is the one in the centre. A drag
// across the screen or a script turns the ring by one page, a tap on the centre page is a click:
//
//     ring.CenterFunc = function(page, hasArrived, index) ... end    -- before each turn and after it
//     ring:InitScroll({"Forest", "Lake", "Cave"}, 1)                 -- names of its children; Lake comes to the centre
//     ring:StartSliding(SlideType.Left)
//
// The pages only ever take the places where they stand in the scene at first. Each page needs a name and a collider.
class EnhancedScrollView final : public Behaviour {
public:
    Callback<void(SceneObject*, bool, int)> CenterFunc;
    Callback<void(SceneObject*)> ClickFunc;

    // Makes a ring of the children with these names, and turns the page with this index to the centre. If any of these children is
    // missing, the ring can't be turned.
    void InitScroll(const std::vector<std::string>& names, int index);
    void StartSliding(SlideType direction);
    SceneObject* GetCenterObj();

    void ShowColliders() { SetCollidersEnabled(true); }
    void HideColliders() { SetCollidersEnabled(false); }
    void SetPageGrayState(const std::string& name, bool isGray);

    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    static const Class<EnhancedScrollView> s_Class;

    bool HasPages(const std::vector<std::string>& names) const;
    void FindCenter();
    void RotateToIndex(int index);
    void TellCenter(bool hasArrived);
    void SetCollidersEnabled(bool enabled);
    void SetCanSlide(bool can) { canSlide = can; }

    void CreateTapRecognizer();
    void CreatePanRecognizer();
    void OnTap(FGTapRecognizer* tap);
    bool IsPanning() const;
    void OnPanEnded(FGPanRecognizer* pan);

    float dragOffset = 3;
    std::vector<Ref<ScrollViewItem>> scrollViewItems;
    bool canSlide = false;
    bool isSliding = false, m_HasBegun = false;
    float playTime = 0.3f;
    int centerIndex = -1;
    float slideElapsed = 0;
    std::shared_ptr<FGTapRecognizer> tapRecognizer;
    std::shared_ptr<FGPanRecognizer> panRecognizer;
};
