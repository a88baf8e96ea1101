#pragma once

#include "client/ui/text/EmojiConfigUtils.h"
#include "client/ui/text/HrefInfo.h"
#include "engine/events/EventHandlers.h"
#include "engine/ui/Text.h"

#include <map>
#include <string>
#include <vector>

// A text with emoji and, if IsHandleHref is true, links:
//
//     Well done [ha] Come to the <a href=shop>shop</a>!
//
// Emoji are as high as a line of their font size. They need RichText and a material with the shader "UI/Emoji", whose _EmojiTex has all
// of their pictures. The table ui/UIEmojiConfig has a row for each code, such as {"Key": "[ha]", "X": 0, "Y": 0.75, "Size": 0.25}: the
// lower left corner and the side of the emoji's square, as parts of the size of _EmojiTex. A canvas that snaps to pixels shows the codes
// instead, unless the text lies on whole pixels anyway. Sizes and alignment are those of the text with the codes written out. Without
// IsHandleHref, touches go through the text to what is behind it. A link looks like the words around it, unless it has a colour:
// <a href=shop><color=#2f6fb0>shop</color></a>.
class EmojiText : public Text, public PointerClickHandler, public RaycastFilter {
public:
    ScriptFunction HrefClickAction;  // gets the name of the link that was clicked
    bool IsHandleHref = false;       // whether the text has links; set it before the text

    void SetVerticesDirty() override;
    void OnPointerClick(PointerEvent& event) override;
    bool IsRaycastLocationValid(Vector2, Camera*) override { return IsHandleHref; }
    float PreferredWidth() override { return WidthOf(m_DisplayText); }    // in units, without wrapping
    float PreferredHeight() override { return HeightOf(m_DisplayText); }  // in units, at the present width

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<EmojiText> s_Class;

    using Codes = std::map<int, EmojiInfo>;  // by where they begin in the text, in UTF-16 code units

    std::string GetOutputText();
    Codes FindCodes() const;
    void AddQuads(VertexBuffer& mesh, const Codes& codes);
    void FindBoxes(const VertexBuffer& mesh, const Codes& drawn);

    std::string m_DisplayText;  // without the tags of links
    std::vector<HrefInfo> m_HrefList;
};
