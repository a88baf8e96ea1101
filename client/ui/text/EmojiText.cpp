#include "client/ui/text/EmojiText.h"

#include "engine/base/Pattern.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/ui/VertexBuffer.h"

#include <array>
#include <utility>

// Sets m_DisplayText first: listeners of the change may ask for sizes, which depend on it.
void EmojiText::SetVerticesDirty() {
    m_DisplayText = GetOutputText();
    Text::SetVerticesDirty();
}

std::string EmojiText::GetOutputText() { return IsHandleHref ? HrefInfo::GetOutputText(GetText(), m_HrefList) : GetText(); }

// Mesh

void EmojiText::FillMesh(VertexBuffer& mesh) {
    if (!GetFont())
        return;
    Codes codes = FindCodes();
    {
        const Filling filling(*this);
        Generator().Generate(m_DisplayText, SettingsFor(GetRectTransform().Size()));
        if (const Vector2 offset = PixelOffset(); Dot(offset, offset) >= 1e-10f)
            codes.clear();
        codes.empty() ? AddGlyphs(mesh) : AddQuads(mesh, codes);
    }
    if (IsHandleHref)
        FindBoxes(mesh, codes);
}

EmojiText::Codes EmojiText::FindCodes() const {
    static const Pattern code("\\[[a-z0-9A-Z]+\\]");
    const EmojiConfigUtils::Index& index = EmojiConfigUtils::EmojiIndex();
    Codes codes;
    if (!IsRichText() || index.empty() || m_DisplayText.find('[') == m_DisplayText.npos)
        return codes;
    for (const Pattern::Match& match : code.FindAll(m_DisplayText))
        if (const auto known = index.find(match[0].Text); known != index.end()) {
            EmojiInfo& emoji = codes[static_cast<int>(match[0].Start)] = known->second;
            emoji.len = static_cast<int>(match[0].Length);
        }
    return codes;
}

namespace {

// How far glyphs are moved to the left, to close the gaps behind emoji, whose codes take more room than their pictures.
struct Gaps {
    float LineBottom;    // the bottom of this line's first glyph
    float Shift = 0;     // on this line
    float NextLine = 0;  // the gap on the next line, when a code goes on there

    void Follow(const Vertex& top, const Vertex& bottom) {
        if (top.Position.y >= LineBottom)
            return;
        LineBottom = bottom.Position.y;
        Shift = std::exchange(NextLine, 0);
    }

    // The code's glyphs begin at `start`; its emoji reaches to `right`.
    void Add(const std::vector<Vertex>& glyphs, std::size_t start, std::size_t length, float right) {
        const auto isThere = [&](std::size_t glyph) { return glyph < glyphs.size(); };
        std::size_t firstBelow = 0;
        for (std::size_t i = start + 4 * (length - 1); i > start; i -= 4) {
            if (!isThere(i))
                continue;
            if (glyphs[i].Position.y >= glyphs[start + 3].Position.y) {  // the code's last glyph on the emoji's line
                Shift += glyphs[i + 1].Position.x - right;
                break;
            }
            firstBelow = i;
        }
        if (const std::size_t next = start + 4 * length; firstBelow > 0 && isThere(next))
            NextLine = glyphs[next].Position.x - glyphs[firstBelow].Position.x;
    }
};

using Quad = std::array<Vertex, 4>;

// Returns a square as high as the code's first glyph, in its place. Its corners: lower left, lower right, upper right, upper left.
Quad MakeEmoji(const Vertex* glyph, const EmojiInfo& emoji) {
    Quad quad{glyph[3], glyph[2], glyph[1], glyph[0]};
    const float height = quad[2].Position.y - quad[1].Position.y, width = quad[2].Position.x - quad[3].Position.x;
    quad[1].Position.x += height - width;
    quad[2].Position.x += height - width;
    // Leaves out the edges, where texture filtering would mix in the neighbouring emoji.
    const float inset = emoji.size / 64, left = emoji.x + inset, bottom = emoji.y + inset;
    const float right = emoji.x + emoji.size - inset, top = emoji.y + emoji.size - inset;
    quad[0].Uv[1] = {left, bottom};
    quad[1].Uv[1] = {right, bottom};
    quad[2].Uv[1] = {right, top};
    quad[3].Uv[1] = {left, top};
    return quad;
}

}  // namespace

void EmojiText::AddQuads(VertexBuffer& mesh, const Codes& codes) {
    const std::vector<Vertex>& glyphs = Generator().Vertices();
    const float unitsPerPixel = 1 / PixelsPerUnit();
    mesh.Clear();
    Gaps gaps{.LineBottom = glyphs[3].Position.y};
    auto code = codes.begin();
    for (std::size_t i = 0; i + 4 < glyphs.size();) {  // the last four vertices are never drawn
        const Vertex* const glyph = &glyphs[i];
        gaps.Follow(glyph[0], glyph[3]);
        const float shift = gaps.Shift;
        Quad quad{glyph[0], glyph[1], glyph[2], glyph[3]};
        if (code != codes.end() && code->first == static_cast<int>(i / 4)) {
            const EmojiInfo& emoji = code++->second;
            quad = MakeEmoji(glyph, emoji);
            gaps.Add(glyphs, i, emoji.len, quad[2].Position.x);
            i += 4 * static_cast<std::size_t>(emoji.len);
        } else {
            i += 4;
        }
        for (Vertex& corner : quad) {
            corner.Position.x -= shift;
            corner.Position = corner.Position * unitsPerPixel;
        }
        mesh.AddQuad(quad);
    }
}

// Links

// The indexes of links count all characters of the text. The mesh has only one quad for the whole code of a drawn emoji.
void EmojiText::FindBoxes(const VertexBuffer& mesh, const Codes& drawn) {
    auto code = drawn.begin();
    int leftOut = 0;
    const auto placeOf = [&](int character) {  // only works for calls from left to right
        for (; code != drawn.end() && code->first + code->second.len <= character; ++code)
            leftOut += code->second.len - 1;
        const bool isInside = code != drawn.end() && code->first < character;
        return character - leftOut - (isInside ? character - code->first - 1 : 0);
    };
    for (HrefInfo& link : m_HrefList) {
        const int start = placeOf(link.startIndex / 4), end = placeOf((link.endIndex + 1) / 4);
        link.FindBoxes(mesh, 4 * start, 4 * end - 1);
    }
}

void EmojiText::OnPointerClick(PointerEvent& event) {
    const auto point = GetRectTransform().ScreenToLocalPoint(event.Position, event.PressCamera.Get());
    if (!point)
        return;
    if (const auto hit = HrefInfo::Find(m_HrefList, *point)) {
        const ScriptFunction action = HrefClickAction;  // copied: it may replace HrefClickAction while it runs
        action(hit->Name);
    }
}

const Class<EmojiText> EmojiText::s_Class("EmojiText", [](Builder<EmojiText>& c) {
    c.Base<Text>();
    c.Variable("HrefClickAction", &EmojiText::HrefClickAction);
    c.Field("IsHandleHref", &EmojiText::IsHandleHref);
    c.Property("preferredWidth", &EmojiText::PreferredWidth);
    c.Property("preferredHeight", &EmojiText::PreferredHeight);
});
