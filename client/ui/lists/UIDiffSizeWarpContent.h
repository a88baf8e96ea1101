#pragma once

#include "client/ui/lists/ListItemData.h"
#include "client/ui/lists/ListPool.h"
#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Callback.h"
#include "engine/ui/RectTransform.h"

class ReScrollRect;
class Scrollbar;

// A long list whose items differ in size, such as a chat, in the ReScrollRect of the same object. Only the items in view have an object: a
// copy of the template that is filled when the item comes into view, and then serves another one. The size passed to AddItem is the room
// that the item takes in the list. The size of the object isn't changed: that is up to the function that fills it.
//
//     list.onInitializeItemLua = function(row, index) row:GetComponent(Text).Text = lines[index + 1] end
//     list:AddItem(0, Vector2(600, 48))
//
// When a drag ends at the top of the list, or a wheel turns there, `onLoadHistoryItemLua` is called to add older items as history; at
// the bottom, `onLoadNewItemLua` is called to add news. Both number their items from 0. What the function adds before it returns comes
// into the list all at once, a moment later, unless the list is empty. What is added afterwards waits for the next such drag, which then
// doesn't call the function. So lines that a server has to send are best asked for ahead: in the beginning, and whenever some have come
// into the list. All this happens at most once a second at each end, and needs a scroll bar, which may be invisible. In a horizontal
// list, the right end asks for history, and the left end for news.
//
// Script functions get the table of SetSelf first, if there is one.
class UIDiffSizeWarpContent : public Behaviour, public PointerClickHandler, public ScrollHandler {
public:
    using Items = std::shared_ptr<ListItemData::List>;
    enum class Layout : int { Vertical = 0, Horizontal = 1 };
    enum class Alignment : int { Left = 0, Mid = 1, Right = 2, Top = 3, Bottom = 4 };

    Callback<void(SceneObject*, int)> onInitializeItem;  // fills an object for the item with this index

    static constexpr int History = 0, Shown = 1, News = 2;
    // Adds an item. Its index is the number of items before it: in the list or, for History and News, among those that still wait to
    // come into the list.
    void AddItem(int index, Vector2 itemSize, int kind = Shown);
    // Places the items anew. Call after lstData was changed. Doesn't fill rows again that stay in view, and leaves the length of the
    // content as it is.
    void Refresh();
    void ClearItems();
    void SetSelf(ScriptTable self) { selfTable = std::move(self); }

    // Called with the index of an item that is clicked. Does nothing here: for derived classes.
    virtual void OnClick(int index) {}
    // Called when another item becomes the first one in view, and when the items change, with roughly how far the list is scrolled:
    // more than 0 even at the start, at most 1, and always 1 while all items fit into the view. Does nothing here: for derived
    // classes.
    virtual void OnProgress(float progress) {}

    ReScrollRect* ScrollView() const;
    RectTransform* Content() const;

    void OnPointerClick(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnDestroyed() override;

private:
    static const Class<UIDiffSizeWarpContent> s_Class;

    // --- Places, all in the units of the content ---
    RectAxis Axis() const { return layout == Layout::Vertical ? RectAxis::Vertical : RectAxis::Horizontal; }
    int Count() const { return lstData ? static_cast<int>(lstData->size()) : 0; }
    float LengthOf(int position) const;  // with the gap behind it
    float LengthBefore(int position);
    Vector2 GetItemPos(int index);
    Vector2 GetContentSize();
    Vector2 MeasureViewport() const;
    float GapBehindFirst() const;
    int GetFirstIndex();
    int GetWindowCount();
    int GetShowCount();

    // Scrolling must not take longer in a longer list, so all items are measured only when something has changed.
    struct Measures {
        Items Of;
        int Count = 0, Resizes = 0;
        Layout Direction = Layout::Vertical;
        float Spacing = 0;
        std::vector<float> Ends;  // of the items, with the gap behind each
    };
    bool IsMeasured() const;
    void Measure(int first);  // the items from this one on

    void InitPool();
    void SetData(Items list);
    void ResizeContent();
    void ShowWindow();
    void ShowItem(const std::shared_ptr<ListItemData>& item, FirstError& error);
    void HideItem(const std::shared_ptr<ListItemData>& item);
    void OnScrollChanged(Vector2);

    // --- More at either end ---
    void OnDragBegin(PointerEvent* event);
    void OnDragEnd(PointerEvent* event);
    const Scrollbar* Bar() const;
    void AskForMore(bool atTop);
    void FlushPending(bool atTop);
    void InsertBatch(const ListItemData::List& batch, bool atTop);
    void ShowThatThereIsMore(const ListItemData::List& batch, bool atTop);

    Layout layout = Layout::Vertical;
    Vector2 spacing;  // the gap behind each item
    bool needMoveTop = true;
    Use<SceneObject> itemPrefab;
    Alignment alignment = Alignment::Left;
    ScriptFunction onInitializeItemLua, onLoadHistoryItemLua, onHistoryAddLua, onLoadNewItemLua, onNewItemAddLua;
    ScriptTable selfTable;

    // Scripts may replace lstData and lstTopData, and put anything into them: these two lists and their entries may be null.
    Items lstData = std::make_shared<ListItemData::List>();
    Items lstTopData = std::make_shared<ListItemData::List>();
    Items lstNewData = std::make_shared<ListItemData::List>();

    bool isInitialized = false;
    Vector2 viewportSize;
    int lastFirstIndex = 0;
    Measures m_Measures;
    ListItemData::List m_Shown;  // the items that have an object
    Turn m_Turn;
    ListPool itemPool;

    float m_HistoryAsked = -1, m_NewsAsked = -1;  // the time of the last request for more; -1: none yet
    Vector2 pressPos, releasePos;
};
