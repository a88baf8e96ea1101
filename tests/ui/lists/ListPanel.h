#pragma once

#include "client/ui/lists/ReScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"
#include "tests/ui/panels/ScriptPanel.h"

#include <algorithm>

// Base of tests of lists, in a view of 200 x 150 units. Scripts know the list as `list`. They also have written(act),
// which returns a callback that fills rows: it gives each row a field in which the player writes, and calls act. When
// the player's input ends, as when the row leaves the view, act is called again, unless the global `calm` is set.
class ListPanel : public ScriptPanel {
protected:
    ListPanel() {
        for (const char* name : {"row", "head"}) {
            RectTransform& row = AddRect(name, {0, 300}, {200, 40});
            Hang(row);
            row.GetSceneObject().SetActive(false);
            Set(name, &row.GetSceneObject());
            Templates.emplace_back(&row.GetSceneObject());
        }
        Run(R"(
            function written(act)
                return function(row, ...)
                    local field = row:GetComponent(InputField) or row:AddComponent(InputField)
                    field.OnEndEdit = function() if not calm then act() end end
                    field:Activate()
                    act()
                end
            end
        )");
    }
    static void Hang(RectTransform& rect) {
        rect.SetAnchors({0, 1}, {0, 1});
        rect.SetPivot({0, 1});
    }
    template <class List> void Build(bool isOnContent = false) {
        RectTransform& view = Add<Image>("view", {}, {200, 150})->GetRectTransform();
        View = view.GetSceneObject().AddComponent<ReScrollRect>();
        RectTransform& content = AddRect("content", {}, {200, 0}, &view);
        Hang(content);
        content.SetAnchoredPosition({});
        View->SetContent(&content);
        View->SetVerticalBar(Add<Scrollbar>("bar", {105, 0}, {10, 150}, &view));
        View->SetMovement(ScrollMovement::Unrestricted);
        Set("view", View.Get());
        Set("content", &content);
        List* const list = (isOnContent ? content : view).GetSceneObject().AddComponent<List>();
        Set("list", list);
        m_Type = &Class<List>::Info();
        m_List = list;
        Give(R"({"scrollRect": )" + ToText(View->Id()) + R"(, "content": )" + ToText(content.Id()) + R"(, "goItemPrefab": )" +
             ToText(Templates[0].Id()) + R"(, "itemPrefab": )" + ToText(Templates[0].Id()) + "}");
    }
    // Sets fields of the list, as a content file does.
    void Give(const std::string& fields) { FieldJson::Read(Json::Parse(fields), *m_Type, m_List.Get()); }

    // Returns what scripts noted, with copies of the templates under the templates' names.
    std::string Heard() { return WithoutClone(ScriptPanel::Heard()); }
    // Returns the active rows from the upper left to the lower right, each as "name@place". The place is the sum of the
    // distances from the left and from the upper edge of the content.
    std::string Rows() const {
        std::vector<std::pair<float, std::string>> rows;
        const Transform& content = *View->Content();
        for (int i = 0; i < content.ChildCount(); ++i)
            if (const Transform* const row = content.Child(i); row->GetSceneObject().IsActive()) {
                const float place = row->LocalPosition().x - row->LocalPosition().y;
                rows.emplace_back(place, WithoutClone(row->Name()) + "@" + ToText(place));
            }
        std::ranges::sort(rows);
        std::string text;
        for (const auto& [place, row] : rows)
            text += (text.empty() ? "" : " ") + row;
        return text;
    }
    void ScrollTo(float x, float y) {
        View->Content()->SetAnchoredPosition({x, y});
        Loop.Run();
    }

    Ref<ScrollRect> View;
    std::vector<Ref<SceneObject>> Templates;

private:
    static std::string WithoutClone(std::string text) {
        constexpr std::string_view Mark = "(Clone)";
        for (std::size_t at = 0; (at = text.find(Mark, at)) != std::string::npos;)
            text.erase(at, Mark.size());
        return text;
    }

    const ClassInfo* m_Type = nullptr;
    Ref<Object> m_List;
};
