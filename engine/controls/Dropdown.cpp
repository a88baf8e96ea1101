/*
 * Keeps entries and the index of the chosen one, shows that entry in a caption and a picture, and
 * opens a list to choose another. Open copies the template, FillList copies its item for each
 * entry and gives each copy an owner and an index, and the list then moves to the root canvas with
 * a backdrop behind it. A clicked or submitted item calls Choose on its owner, which closes the
 * list before SetValue tells the listeners. Listeners may run in the middle of opening, so
 * FillList works on a copy of the entries and Open checks m_List again.
 */
#include "engine/controls/Dropdown.h"

#include "engine/controls/Button.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/TellOfValue.h"
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/BlockingGraphic.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

#include <algorithm>

namespace {

// Sorting order of an open list. Its backdrop gets one less, so that it lies behind the list but
// in front of the rest.
constexpr int InFrontOfEverything = 30000;

void BringToFront(SceneObject& object, const std::string& layer, int order) {
    Canvas* const canvas = object.GetOrAddComponent<Canvas>();
    canvas->SetOverridesSorting(true);
    canvas->SetSortingLayerName(layer);
    canvas->SetSortingOrder(order);
    object.GetOrAddComponent<CanvasCaster>();
}

// Makes the list a child of the canvas, so that masks and groups between the two no longer affect it. The list stays in the same place
// on the screen.
void MoveBelow(const RectTransform& canvas, RectTransform& list) {
    const Vector3 position = list.Position();
    const Vector2 size = list.Size();
    list.GetSceneObject().SetParent(&canvas.GetSceneObject());
    // With both anchors at one point, the size delta is the size itself, so the old size can be
    // set directly. The position comes last, because new anchors and a new size move the
    // rectangle.
    list.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    list.SetSizeDelta(size);
    list.SetPosition(position);
}

struct Edges {
    float Low, High;
};

// Takes the heights of the first two corners as the lower and upper edge, in the canvas's own
// units. This fits only rectangles that aren't rotated against the canvas.
Edges EdgesIn(const RectTransform& canvas, const RectTransform& rect) {
    const std::array<Vector3, 4> corners = rect.WorldCorners();
    return {canvas.InverseTransformPoint(corners[0]).y, canvas.InverseTransformPoint(corners[1]).y};
}

// A list that would leave the canvas at its lower edge opens upwards, if more of it is seen there.
void KeepInside(const RectTransform& canvas, RectTransform& list, const RectTransform& control) {
    const Edges own = EdgesIn(canvas, control), below = EdgesIn(canvas, list);
    // Mirrors the list to the other side of the control and keeps the gap. With the control from 0
    // to 30 and the list from -150 to -2, the lift is 180 + 2 = 182, which puts the list at 32 to
    // 180.
    const float lift = own.High - below.Low + (own.Low - below.High);
    // Both values tell how far the list sticks out of the canvas, and are negative when it has
    // room to spare. Less than one unit below is tolerated.
    const float hiddenBelow = canvas.GetRect().y - below.Low, hiddenAbove = below.High + lift - canvas.GetRect().Top();
    if (hiddenBelow > 1 && hiddenAbove < hiddenBelow)
        list.SetAnchoredPosition(list.AnchoredPosition() + Vector2{0, lift});
}

// The entry is a copy: a listener that hears of the new caption may change the list of entries.
void Show(DropdownEntry entry, Text* caption, Image* picture) {
    if (caption)
        caption->SetText(entry.Caption);
    if (picture) {
        picture->SetSprite(entry.Picture.Get());
        picture->SetEnabled(static_cast<bool>(entry.Picture));
    }
}

}  // namespace

// Entries and value

void Dropdown::Append(const std::vector<DropdownEntry>& entries) { m_Entries.insert(m_Entries.end(), entries.begin(), entries.end()); }

// Sets the index directly, since SetValue does nothing without entries. The refresh then finds no
// entry and blanks the caption.
void Dropdown::Clear() {
    m_Entries.clear();
    m_Value = 0;
    RefreshCaption();
}

void Dropdown::SetValue(int index) {
    if (index == m_Value || m_Entries.empty())
        return;
    m_Value = std::clamp(index, 0, static_cast<int>(m_Entries.size()) - 1);
    RefreshCaption();
    // The value is stored and shown before the listeners hear of it. The function passed along
    // tells whether it is still the announced one, as a listener may set another.
    TellOfValue(OnValueChanged, m_Value, [this, told = m_Value] { return m_Value == told; });
}

// An index without an entry shows an empty one: no text, and the picture disabled.
void Dropdown::RefreshCaption() {
    const bool hasEntry = m_Value >= 0 && m_Value < static_cast<int>(m_Entries.size());
    Show(hasEntry ? m_Entries[m_Value] : DropdownEntry(), m_Caption.Get(), m_Picture.Get());
}

Text* Dropdown::Caption() const { return m_Caption.Get(); }
Image* Dropdown::Picture() const { return m_Picture.Get(); }
RectTransform* Dropdown::Template() const { return m_Template.Get(); }

void Dropdown::SetCaption(Text* caption) {
    m_Caption = caption;
    RefreshCaption();
}

void Dropdown::SetPicture(Image* picture) {
    m_Picture = picture;
    RefreshCaption();
}

void Dropdown::SetTemplate(RectTransform* list) {
    m_Template = list;
    if (list)
        list->GetSceneObject().SetActive(false);
}

// List

void Dropdown::Open() {
    if (m_List || !m_Template || !CanBeSelected())
        return;
    SceneObject* const list = SceneObject::Copy(&m_Template->GetSceneObject(), m_Template->Parent());
    // Stored before anything is activated, so that a Close called by a listener finds the list,
    // and a second Open returns at once.
    m_List = list;
    EventSystem::OnBackKey.Add(this, &Dropdown::Close);
    list->SetActive(true);
    if (auto* const original = list->GetComponentInChildren<DropdownItem>(true))
        FillList(*original);
    const Canvas* const canvas = GetSceneObject().GetComponentInParent<Canvas>(true);
    // Without a canvas, the list stays beside the template and gets no backdrop.
    if (!canvas || !m_List)  // a listener of an item may have closed the list
        return;
    const RectTransform& root = canvas->Root()->GetRectTransform();
    RectTransform& rect = RectTransform::OfOrMake(*list);
    // The move has to come before KeepInside, which adds a distance in canvas units to the list's
    // anchored position.
    MoveBelow(root, rect);
    KeepInside(root, rect, RectTransform::OfOrMake(GetSceneObject()));
    BringToFront(*list, canvas->SortingLayerName(), InFrontOfEverything);
    MakeBackdrop(root);
    BringToFront(*m_Backdrop, canvas->SortingLayerName(), InFrontOfEverything - 1);
}

// Copies the item for each entry, one line below the other. The item's parent, the content, grows with them. A list that is higher
// than its content shrinks.
void Dropdown::FillList(DropdownItem& original) {
    RectTransform& line = RectTransform::OfOrMake(original.GetSceneObject());
    RectTransform* const content = RectTransform::Of(line.Parent());
    RectTransform& list = RectTransform::OfOrMake(*m_List);
    const std::vector<DropdownEntry> entries = m_Entries;  // a copy, as listeners of the items may change it
    const float height = line.Size().y;
    // The content already has room for the original line, so only the further ones add height: 4
    // entries of height 20 add 60. The max keeps an empty list at 0, where the unsigned size minus
    // 1 would wrap around.
    const float added = height * static_cast<float>(std::max<std::size_t>(entries.size(), 1) - 1);
    const Vector2 place = line.AnchoredPosition();
    if (content && content != &list) {
        content->SetSize(RectAxis::Vertical, content->Size().y + added);
        // If the content has grown to 88, a list of 150 shrinks to 88. If it has grown to 408, the
        // list stays at 150 and shows only a part.
        list.SetSize(RectAxis::Vertical, std::min(list.Size().y, content->Size().y));
    } else {
        list.SetSize(RectAxis::Vertical, list.Size().y + added);
    }
    for (int i = 0; i < static_cast<int>(entries.size()); ++i) {
        SceneObject* const copy = SceneObject::Copy(&original.GetSceneObject(), line.Parent());
        copy->SetName(std::to_string(i) + ": " + entries[i].Caption);
        // The y axis points upwards, so later entries get smaller values: with the first at -14
        // and a height of 20, the third is at -54.
        RectTransform::OfOrMake(*copy).SetAnchoredPosition(place - Vector2{0, height * static_cast<float>(i)});
        DropdownItem& item = copy->Need<DropdownItem>();
        // Owner and index are set before SetOn and SetActive, which may run code that needs them.
        item.m_Owner = this;
        item.m_Index = i;
        item.SetOn(i == m_Value);
        Show(entries[i], item.m_Caption.Get(), item.m_Picture.Get());
        copy->SetActive(true);
        // Hands the selection on to the chosen item only if the dropdown had it, so that keys go
        // on working inside the list.
        if (i == m_Value && IsSelected())
            item.Select();
    }
    original.GetSceneObject().SetActive(false);
    BringIntoView(m_Value);
}

// Scrolls the list: to its upper end for the first entry, to its lower end for the last one, and in between for the others.
void Dropdown::BringIntoView(int index) {
    // One entry alone needs no scrolling and would divide by zero. Of 5 entries, index 1 gives 1 -
    // 1/4 = 0.75, where 1 is the upper end.
    if (auto* const view = m_List ? m_List->GetComponent<ScrollRect>() : nullptr; view && m_Entries.size() > 1)
        view->SetNormalizedPosition(RectAxis::Vertical, 1 - static_cast<float>(index) / static_cast<float>(m_Entries.size() - 1));
}

// Makes an invisible button that covers the canvas behind the list: a click beside the list closes the list.
void Dropdown::MakeBackdrop(const RectTransform& canvas) {
    SceneObject* const backdrop = SceneObject::Create("Backdrop");
    m_Backdrop = backdrop;
    backdrop->SetLayer(GetSceneObject().Layer());
    backdrop->SetParent(&canvas.GetSceneObject(), false);
    RectTransform& rect = RectTransform::OfOrMake(*backdrop);
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetSizeDelta({});
    rect.SetAnchoredPosition({});
    // Gives the pointer something to hit, without which the button would get no clicks.
    backdrop->AddComponent<BlockingGraphic>();
    auto* const button = backdrop->AddComponent<Button>();
    button->SetNavigation({.Mode = NavigationMode::None});
    button->OnClick.Add(this, &Dropdown::Close);
}

// Returns null if the selected object is no item, or belongs to the list of another dropdown.
const DropdownItem* Dropdown::SelectedItem() const {
    const EventSystem* const events = EventSystem::Current();
    const SceneObject* const selected = events ? events->Selected() : nullptr;
    const auto* const item = selected ? selected->GetComponent<DropdownItem>() : nullptr;
    return item && item->m_Owner.Get() == this ? item : nullptr;
}

void Dropdown::Close() {
    EventSystem::OnBackKey.Remove(this, &Dropdown::Close);
    // Takes the selection back before the item that has it is destroyed. If something outside the
    // list is selected by now, that stays so.
    if (SelectedItem() && IsActiveAndEnabled())
        Select();
    // The member is emptied before Destroy runs, so IsOpen is already false if anything asks
    // during it.
    Destroy(std::exchange(m_List, nullptr).Get());
    Destroy(std::exchange(m_Backdrop, nullptr).Get());
}

// Selects again because Close does so only when an item was selected. SetValue comes last, so
// listeners find the list closed and may open it anew. Choosing the current entry just closes the
// list.
void Dropdown::Choose(int index) {
    Close();
    Select();
    SetValue(index);
}

// Events

void Dropdown::OnEnabled() {
    Selectable::OnEnabled();
    if (m_Template)
        m_Template->GetSceneObject().SetActive(false);
    RefreshCaption();
}

void Dropdown::OnDisabled() {
    Selectable::OnDisabled();  // first, since Close may throw
    Close();
}

void Dropdown::OnPointerClick(PointerEvent& event) {
    if (event.Button == PointerButton::Left)
        Open();
}

void Dropdown::OnSubmit(UiEvent&) { Open(); }

void Dropdown::OnCancel(UiEvent& event) {
    // Has to be read before Close, which resets IsOpen. A cancel that closed no list stays unused,
    // and one used before stays used.
    event.IsUsed = event.IsUsed || IsOpen();
    Close();
}

// Items

Text* DropdownItem::Caption() const { return m_Caption.Get(); }
void DropdownItem::SetCaption(Text* caption) { m_Caption = caption; }
Image* DropdownItem::Picture() const { return m_Picture.Get(); }
void DropdownItem::SetPicture(Image* picture) { m_Picture = picture; }

// Doesn't call the handler of Toggle: a click chooses the entry instead of switching the item. The
// template's own item has no owner and ignores clicks.
void DropdownItem::OnPointerClick(PointerEvent& event) {
    if (event.Button == PointerButton::Left && m_Owner && CanBeSelected())
        m_Owner->Choose(m_Index);
}

void DropdownItem::OnSubmit(UiEvent&) {
    if (m_Owner && CanBeSelected())
        m_Owner->Choose(m_Index);
}

// While the list is open, the selection may be on an item, so the cancel arrives here and is
// passed on to the dropdown.
void DropdownItem::OnCancel(UiEvent& event) {
    if (m_Owner)
        m_Owner->OnCancel(event);
}

void DropdownItem::OnMove(MoveEvent& event) {
    // Runs first, since it may move the selection; the list then scrolls to the item that is
    // selected afterwards, if that is still one of this list.
    Toggle::OnMove(event);
    if (const DropdownItem* const next = m_Owner ? m_Owner->SelectedItem() : nullptr)
        m_Owner->BringIntoView(next->m_Index);
}

const Class<DropdownEntry> DropdownEntry::s_Class("DropdownEntry", [](Builder<DropdownEntry>& c) {
    c.New<>();
    c.Field("Caption", &DropdownEntry::Caption);
    c.Field("Picture", &DropdownEntry::Picture);
});

const Class<DropdownItem> DropdownItem::s_Class("DropdownItem", [](Builder<DropdownItem>& c) {
    c.Base<Toggle>();
    c.Field("Caption", &DropdownItem::m_Caption, &DropdownItem::SetCaption);
    c.Field("Picture", &DropdownItem::m_Picture, &DropdownItem::SetPicture);
});

const Class<Dropdown> Dropdown::s_Class("Dropdown", [](Builder<Dropdown>& c) {
    c.Base<Selectable>();
    c.Field("Entries", &Dropdown::m_Entries, nullptr);
    // Registered together with its setter, as are the three below, so that a write through the
    // setter also clamps, refreshes the caption or hides the template.
    c.Field("Value", &Dropdown::m_Value, &Dropdown::SetValue);
    c.Field("Caption", &Dropdown::m_Caption, &Dropdown::SetCaption);
    c.Field("Picture", &Dropdown::m_Picture, &Dropdown::SetPicture);
    c.Field("Template", &Dropdown::m_Template, &Dropdown::SetTemplate);
    c.Field("OnValueChanged", &Dropdown::OnValueChanged);
    c.Function("Append", &Dropdown::Append);
    c.Function("Clear", &Dropdown::Clear);
    c.Function("RefreshCaption", &Dropdown::RefreshCaption);
    c.Function("Open", &Dropdown::Open);
    c.Function("Close", &Dropdown::Close);
});
