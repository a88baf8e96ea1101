#pragma once

#include "engine/controls/Toggle.h"
#include "engine/draw/Sprite.h"

#include <string>
#include <vector>

class Dropdown;
class Image;
class RectTransform;
class Text;

// An entry that can be chosen in a Dropdown.
struct DropdownEntry {
    std::string Caption;
    Use<Sprite> Picture;  // may be missing

private:
    static const Class<DropdownEntry> s_Class;
};

// A line in the list of a Dropdown. The list's template contains one, which is copied for each entry.
class DropdownItem : public Toggle, public CancelHandler {
public:
    Text* Caption() const;  // shows the entry's caption
    void SetCaption(Text* caption);
    Image* Picture() const;  // shows the entry's picture; hidden if the entry has none
    void SetPicture(Image* picture);

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;
    void OnMove(MoveEvent& event) override;

private:
    friend class Dropdown;
    static const Class<DropdownItem> s_Class;

    Ref<Text> m_Caption;
    Ref<Image> m_Picture;
    Ref<Dropdown> m_Owner;
    int m_Index = 0;
};

// Shows one of several entries; a click opens the list of all.
class Dropdown : public Selectable, public PointerClickHandler, public SubmitHandler, public CancelHandler {
public:
    const std::vector<DropdownEntry>& Entries() const { return m_Entries; }  // scripts change them by Append and Clear
    void Append(const std::vector<DropdownEntry>& entries);
    void Clear();  // removes all entries, without a call of OnValueChanged

    int Value() const { return m_Value; }  // index of the chosen entry; the first one has 0
    // Setting another index chooses that entry and calls the listeners; without entries, nothing happens. An index out
    // of range chooses the first or last entry, and calls the listeners even if that was chosen before.
    void SetValue(int index);
    Event<int> OnValueChanged;  // with the index of the chosen entry

    Text* Caption() const;  // shows the caption of the chosen entry
    void SetCaption(Text* caption);
    Image* Picture() const;  // shows the picture of the chosen entry
    void SetPicture(Image* picture);
    // Shows the chosen entry. To be called after Append.
    void RefreshCaption();

    // The list that Open copies, with one DropdownItem in it. It is never shown itself.
    RectTransform* Template() const;
    void SetTemplate(RectTransform* list);

    // Shows the list: a copy of the template, in front of everything else in its canvas's sorting layer. It is a child of the
    // root canvas, so that no mask cuts it off. Near the lower edge of the screen it opens upwards. A click beside the list
    // closes it. A template with a ScrollRect scrolls to the chosen entry, and to each one that arrow keys lead to.
    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(m_List); }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;

private:
    friend class DropdownItem;
    static const Class<Dropdown> s_Class;

    void Choose(int index);
    void FillList(DropdownItem& original);
    void BringIntoView(int index);
    const DropdownItem* SelectedItem() const;
    void MakeBackdrop(const RectTransform& canvas);

    std::vector<DropdownEntry> m_Entries;
    int m_Value = 0;
    Ref<Text> m_Caption;
    Ref<Image> m_Picture;
    Ref<RectTransform> m_Template;

    Ref<SceneObject> m_List, m_Backdrop;  // while open
};
