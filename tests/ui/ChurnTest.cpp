/*
 * Puts a UI through random changes and absurd values to see that hit tests stay right, and that
 * layout and drawing come to an end. In the first test, Change alters the tree, UiUpdate and Draw
 * process it, and Look walks the objects from Surface down to tell what each canvas should find;
 * VisitHits has to agree. Look needs no geometry, because Change puts what it moves or copies back
 * in the middle, under the point asked for. The second test only checks a result once sound values
 * are set again.
 */
#include "engine/draw/RenderTexture.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Class.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/GridLayoutGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Shadow.h"
#include "engine/ui/UiUpdate.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/ui/Screen.h"

#include <limits>
#include <random>

// Changes a screen in random ways, and compares what its canvases find under the pointer with a plain walk over its object tree.
class Churn : public UiTest {
protected:
    // For a given seed, mt19937 yields the same numbers with every standard library. Pick takes a
    // plain remainder, since the results of the standard distributions may differ between
    // libraries.
    std::mt19937 m_Random;
    // A Ref turns empty when its object is destroyed, also when that happens along with a parent.
    std::vector<Ref<SceneObject>> m_Objects;

    RenderTexture* m_Small = new RenderTexture(16, 16, 24);

    // Draws everything into a small render texture, whose contents aren't checked.
    void Draw() {
        Eye->SetTarget(m_Small);
        Eye->Render();
        // The hit tests ask for (667, 375), a point of the screen, so the camera must not keep a
        // target of 16 x 16.
        Eye->SetTarget(nullptr);
    }

    int Pick(int count) { return static_cast<int>(m_Random() % static_cast<unsigned>(count)); }
    // Drops destroyed objects first, so that m_Objects.empty() can be relied on afterwards. If
    // none is left, it gives the object of Root, which callers must not destroy or move.
    SceneObject* Any() {
        std::erase_if(m_Objects, [](const Ref<SceneObject>& object) { return !object; });
        return m_Objects.empty() ? &Root->GetSceneObject() : m_Objects[Pick(static_cast<int>(m_Objects.size()))].Get();
    }
    // A missing component is added. One that is there is switched on or off in three of four
    // cases, and destroyed in the fourth.
    template <class T> void Switch(SceneObject& object) {
        if (T* component = object.GetComponent<T>())
            Pick(4) ? component->SetEnabled(!component->IsEnabled()) : DestroyNow(component);
        else
            object.AddComponent<T>();
    }

    // Gives an object and its descendants, except for Root, the same size and place: canvases that were roots for a while have taken the
    // size of the screen.
    void PutInTheMiddle(SceneObject& object) {
        // The children come first, because the return below skips just this object and not those
        // under it.
        for (int i = 0; i < object.ChildCount(); ++i)
            PutInTheMiddle(*object.Child(i));
        RectTransform* rect = RectTransform::Of(&object.GetTransform());
        if (!rect || rect == Root)
            return;
        rect->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        rect->SetSizeDelta({100, 100});
        rect->SetAnchoredPosition({});
        rect->SetLocalScale({1, 1, 1});
    }

    void Change() {
        SceneObject* object = Any();
        switch (Pick(16)) {
        case 0:
        case 1:
        case 2: {
            SceneObject* made = SceneObject::Create(std::to_string(m_Objects.size()));
            made->SetParent(Any(), false);
            if (Pick(4))
                made->AddComponent<Image>();
            m_Objects.emplace_back(made);
            break;
        }
        case 3: return Pick(2) ? DestroyNow(m_Objects.empty() ? nullptr : object) : Destroy(m_Objects.empty() ? nullptr : object);
        case 4: return object->SetActive(!object->IsActive());
        case 5: return Switch<Image>(*object);
        case 6: return Switch<Canvas>(*object);
        case 7:
            if (auto* canvas = object->GetComponent<Canvas>(); canvas && canvas != Surface)
                canvas->SetOverridesSorting(!canvas->OverridesSorting());
            break;
        case 8: return Switch<CanvasGroup>(*object);
        case 9: return Switch<Shadow>(*object);
        case 10: return object->SetSiblingIndex(Pick(10));
        case 11:
        case 12:
            // One time in ten the object gets no parent and so leaves Surface, and a canvas on it
            // can become a root.
            if (object != &Root->GetSceneObject())
                object->SetParent(Pick(10) ? Any() : nullptr, false);
            return PutInTheMiddle(*object);
        case 13:
            if (auto* group = object->GetComponent<CanvasGroup>())
                group->SetBlocksRaycasts(!group->BlocksRaycasts());
            break;
        case 14: {
            SceneObject* copy = SceneObject::Copy(object, &Root->GetTransform());
            if (object == &Root->GetSceneObject())
                return DestroyNow(copy);
            m_Objects.emplace_back(copy);
            return PutInTheMiddle(*copy);
        }
        case 15: Pick(2) ? UiUpdate::Run() : UiUpdate::RunLayout();
        }
    }

    using Shown = std::map<const Canvas*, std::vector<const Graphic*>>;
    // Collects the images of an object and its descendants that the pointer can hit, by canvas, lowest first.
    static void Look(const SceneObject& object, const Canvas* on, bool letsThrough, Shown& shown) {
        // A canvas that is off hides its whole branch. One that is on takes over from here,
        // including the image on its own object.
        if (const auto* canvas = object.GetComponent<Canvas>()) {
            if (!canvas->IsEnabled())
                return;
            on = canvas;
        }
        // One group that lets the pointer through is enough: a blocking group further down doesn't
        // undo it.
        if (const auto* group = object.GetComponent<CanvasGroup>(); group && group->IsEnabled())
            letsThrough |= !group->BlocksRaycasts();
        // An object's image is added before those of its children, which lie above it; this gives
        // the order from lowest to highest.
        if (const auto* image = object.GetComponent<Image>(); image && image->IsEnabled() && !letsThrough)
            shown[on].push_back(image);
        for (int i = 0; i < object.ChildCount(); ++i)
            if (object.Child(i)->IsActive())
                Look(*object.Child(i), on, letsThrough, shown);
    }
};

TEST_F(Churn, NothingIsLostOrLeftBehind) {
    Rendering::SavePictureOf(1'000'000'000, "");  // until this picture is saved, drawing isn't put off
    const auto first = static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 0));
    for (unsigned seed = first; seed < first + static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_ROUNDS", 30)); ++seed) {
        SCOPED_TRACE(seed);
        m_Random.seed(seed);
        for (int round = 0; round < 100; ++round) {
            for (int i = Pick(12); i > 0; --i)
                Change();
            UiUpdate::Run();
            Draw();
            Shown shown;
            // Look checks whether children are active, but not the object it starts with.
            if (Surface->GetSceneObject().IsActive())
                Look(Surface->GetSceneObject(), nullptr, false, shown);
            for (const Component* component : SceneObject::FindComponents(Class<Canvas>::Info())) {
                const auto* canvas = static_cast<const Canvas*>(component);
                if (canvas->Root() != Surface)
                    continue;
                // For a canvas that Look didn't reach, this makes an empty list, so that canvas
                // has to find nothing.
                const std::vector<const Graphic*> lowestFirst = shown[canvas];
                std::vector<const Graphic*> hits;
                canvas->VisitHits({667, 375}, [&](Graphic& graphic) {
                    // Hits come front-most first, and inserting each at the beginning turns the
                    // order round for the comparison.
                    hits.insert(hits.begin(), &graphic);
                    return true;
                });
                ASSERT_EQ(hits, lowestFirst) << "round " << round;
            }
        }
        // The list may hold nothing but empty Refs of objects that went with their parents. Any
        // then clears it and returns Root's object, which ends the loop.
        while (!m_Objects.empty() && Any() != &Root->GetSceneObject())
            DestroyNow(Any());
    }
}

// Sizes and places that make no sense do no harm.
TEST_F(Churn, AbsurdValuesEndSomewhere) {
    const float absurd[] = {
        0,
        -1,
        1e-30f,
        1e30f,
        std::numeric_limits<float>::infinity(),
        -std::numeric_limits<float>::infinity(),
        std::numeric_limits<float>::quiet_NaN()};
    Image* image = Add<Image>("image");
    image->SetSprite(new Sprite(new Texture2D(8, 8), {0, 0, 8, 8}, {0.5f, 0.5f}, 100, {2, 2, 2, 2}));
    RectTransform& rect = image->GetRectTransform();
    auto* grid = rect.GetSceneObject().AddComponent<GridLayoutGroup>();
    rect.GetSceneObject().AddComponent<RectMask>();
    Image* child = Add<Image>("child", {}, {10, 10}, &rect);
    Rendering::SavePictureOf(1'000'000'000, "");
    const Logged logged;  // a layout that never comes to an end would be logged
    for (unsigned seed = 0; seed < 500; ++seed) {
        // Values aren't set back between seeds, so absurd ones pile up: a NaN pivot can meet an
        // infinite size.
        m_Random.seed(seed);
        // 7 is the number of values in `absurd` and has to change with it.
        const auto any = [&] { return Vector2{absurd[Pick(7)], absurd[Pick(7)]}; };
        switch (Pick(10)) {
        case 0: rect.SetSizeDelta(any()); break;
        case 1: rect.SetAnchors(any(), any()); break;
        case 2: rect.SetPivot(any()); break;
        case 3: rect.SetLocalScale(any()); break;
        case 4: rect.SetPosition(any()); break;
        case 5: grid->SetCellSize(any()); break;
        case 6: grid->SetSpacing(any()); break;
        case 7: Scaler->SetReferenceResolution(any()); break;
        case 8: Eye->SetOrthographicSize(any().x); break;
        case 9: image->SetFillAmount(any().x); break;
        }
        image->SetType(static_cast<ImageType>(Pick(4)));
        UiUpdate::Run();
        Draw();
        Surface->VisitHits({667, 375}, [](Graphic&) { return true; });
        RectTransform::BoundsIn(*Root, rect);
    }
    EXPECT_THAT(logged.Lines, testing::IsEmpty());
    // And all is well again with sound values.
    Scaler->SetReferenceResolution({1334, 750});
    Eye->SetOrthographicSize(3.75f);
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSizeDelta({100, 100});
    rect.SetLocalScale({1, 1, 1});
    rect.SetAnchoredPosition3D({});
    grid->SetCellSize({100, 100});
    grid->SetSpacing({});
    UiUpdate::Run();
    // A cell of 100 x 100 fills the grid's rectangle in the middle of the screen, so the child has
    // to be there. A NaN left behind in a computed place would make this fail.
    EXPECT_TRUE(child->GetRectTransform().ContainsScreenPoint({667, 375}, Eye));
}
