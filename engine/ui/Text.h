#pragma once

#include "engine/text/Font.h"
#include "engine/text/TextGenerator.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutSource.h"

#include <string>
#include <string_view>

// Shows a text inside its rectangle.
//
// Derived classes can show another string than their own text (FillWith), change the mesh that is made (FillMesh), and
// ask for other sizes (PreferredWidth, PreferredHeight). SetVerticesDirty is called each time that SetColor or a setter of this
// class changes something, also while the object is inactive, but not for a new material.
class Text : public MaskableGraphic, public LayoutSource {
public:
    Text();

    const std::string& GetText() const { return m_Text; }
    void SetText(std::string text);

    Font* GetFont() const { return m_Font.Get(); }  // unless set, the default font; nothing: the text isn't drawn
    void SetFont(Font* font);
    int FontSize() const { return m_FontSize; }  // in units of the canvas
    void SetFontSize(int size);
    FontStyle Style() const { return m_FontStyle; }
    void SetStyle(FontStyle style);
    TextAlignment Alignment() const { return m_Alignment; }
    void SetAlignment(TextAlignment alignment);
    float LineSpacing() const { return m_LineSpacing; }  // a factor for the distance between lines
    void SetLineSpacing(float spacing);
    // Whether tags such as `<b>`, `<size=30>` and `<color=red>` change the look of the text.
    bool IsRichText() const { return m_RichText; }
    void SetRichText(bool on);
    HorizontalOverflow Sideways() const { return m_HorizontalOverflow; }
    void SetSideways(HorizontalOverflow mode);
    VerticalOverflow Downwards() const { return m_VerticalOverflow; }
    void SetDownwards(VerticalOverflow mode);

    // Uses the largest font size from BestFitMin to BestFitMax at which the whole text fits, or BestFitMin when none does.
    bool IsBestFit() const { return m_BestFit; }
    void SetBestFit(bool on);
    int BestFitMin() const { return m_BestFitMin; }
    void SetBestFitMin(int size);
    int BestFitMax() const { return m_BestFitMax; }
    void SetBestFitMax(int size);

    // Screen pixels in one unit; 1 on a world canvas, and without any canvas. Texts are laid out in pixels, and their sizes then
    // divided by this number.
    float PixelsPerUnit() const;
    // The point of the rectangle to which the text is aligned: a corner, the middle of a side or the centre. All glyphs are whole
    // pixels away from it, before PixelOffset moves them.
    Vector2 AlignmentPoint() const;

    // The size that the whole text needs at FontSize, in units: the width without wrapping, the height at the present width.
    virtual float PreferredWidth();
    virtual float PreferredHeight();
    float MinSize(RectAxis) override { return 0; }
    float PreferredSize(RectAxis axis) final { return axis == RectAxis::Horizontal ? PreferredWidth() : PreferredHeight(); }

    // Returns the settings for the text in a rectangle of this size. Callers may change some before they give them to a generator.
    TextSettings SettingsFor(Vector2 extents) const;
    // The generator's last result is what is shown. Measuring a text doesn't change it.
    TextGenerator& Generator() { return m_Generator; }

    // The texture with the glyphs that are shown.
    Texture* MainTexture() const override { return m_Generator.GlyphTexture(); }

protected:
    void FillMesh(VertexBuffer& mesh) override { FillWith(mesh, m_Text); }
    void TrimMesh(VertexBuffer& mesh) const override;
    // Replaces the mesh by one that shows this string. Without a font the mesh stays as it is.
    void FillWith(VertexBuffer& mesh, std::string_view text);

    // The preferred width and height of another string in place of the text.
    float WidthOf(std::string_view text) const;
    float HeightOf(std::string_view text) const;

    // Overrides of FillMesh that call the generator themselves need a Filling that exists from before Generate until the mesh has its
    // glyphs: else a new glyph texture goes unnoticed, and the text is drawn with the old one.
    class Filling {
    public:
        explicit Filling(Text& text);
        ~Filling();
        Filling(const Filling&) = delete;
        Filling& operator=(const Filling&) = delete;

    private:
        Text& m_Text;
    };
    // Replaces the mesh by the generator's last result.
    void AddGlyphs(VertexBuffer& mesh);
    // How far the whole text is moved so that it lies on whole pixels; 0 unless the canvas snaps to them.
    Vector2 PixelOffset() const;

private:
    static const Class<Text> s_Class;

    static void FollowFont(const Font* font);
    template <class T> void Set(T& value, T wanted) {
        if (value == wanted)
            return;
        value = wanted;
        SetVerticesDirty();
        SetLayoutDirty();
    }

    std::string m_Text;
    Use<Font> m_Font;
    int m_FontSize = 14;
    FontStyle m_FontStyle = FontStyle::Normal;
    TextAlignment m_Alignment = TextAlignment::UpperLeft;
    float m_LineSpacing = 1;
    bool m_RichText = true;
    HorizontalOverflow m_HorizontalOverflow = HorizontalOverflow::Wrap;
    VerticalOverflow m_VerticalOverflow = VerticalOverflow::Truncate;
    bool m_BestFit = false;
    int m_BestFitMin = 10, m_BestFitMax = 40;

    TextGenerator m_Generator;
    Ref<Texture> m_Glyphs;  // the texture for which the mesh was last made
    bool m_IsFilling = false;
};
