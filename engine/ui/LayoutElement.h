#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/LayoutSource.h"

template <class T> class Class;

// Can keep its object out of the layout group above (IgnoresLayout). Also stores sizes (below 0: not set), but no layout
// group uses them: GridLayoutGroup gives all children its CellSize.
class LayoutElement : public Behaviour, public LayoutSource {
public:
    float MinWidth() const { return m_MinWidth; }
    float MinHeight() const { return m_MinHeight; }
    float PreferredWidth() const { return m_PreferredWidth; }
    float PreferredHeight() const { return m_PreferredHeight; }
    float FlexibleWidth() const { return m_FlexibleWidth; }
    float FlexibleHeight() const { return m_FlexibleHeight; }
    void SetMinWidth(float size) { Set(m_MinWidth, size); }
    void SetMinHeight(float size) { Set(m_MinHeight, size); }
    void SetPreferredWidth(float size) { Set(m_PreferredWidth, size); }
    void SetPreferredHeight(float size) { Set(m_PreferredHeight, size); }
    void SetFlexibleWidth(float size) { Set(m_FlexibleWidth, size); }
    void SetFlexibleHeight(float size) { Set(m_FlexibleHeight, size); }

    // Whether the layout group above leaves the object out.
    bool IgnoresLayout() const { return m_IgnoreLayout; }
    void SetIgnoresLayout(bool on);

    float MinSize(RectAxis axis) override;
    float PreferredSize(RectAxis axis) override;
    float FlexibleSize(RectAxis axis) override;
    int LayoutPriority() const override { return 1; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<LayoutElement> s_Class;

    void MarkGroup();
    void Set(float& size, float value);

    float m_MinWidth = -1, m_MinHeight = -1;
    float m_PreferredWidth = -1, m_PreferredHeight = -1;
    float m_FlexibleWidth = -1, m_FlexibleHeight = -1;
    bool m_IgnoreLayout = false;
};
