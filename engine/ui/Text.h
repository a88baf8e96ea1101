#pragma once

#include "engine/text/Font.h"
#include "engine/text/TextGenerator.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutSource.h"

#include <string>
#include <string_view>

// Shows a text inside its rectangle.
//
// Classes below may show another string than their own text (FillWith), change the mesh that is made (FillMesh), and answer
// for other sizes (PreferredWidth, PreferredHeight). SetVerticesDirty runs on every change of text or look, also while the
// object is inactive.
class Text : public MaskableGraphic, public LayoutSource {
public:
    const std::string& GetText() const { return m_Text; }
    void SetText(std::string text);

    Font* GetFont() const { return m_Font.Get(); }
    void SetFont(Font* font);
    int FontSize() const { return m_FontSize; }
    void SetFontSize(int size);
    FontStyle Style() const { return m_FontStyle; }
    void SetStyle(FontStyle style);
    TextAlignment Alignment() const { return m_Alignment; }
    void SetAlignment(TextAlignment alignment);
    float LineSpacing() const { return m_LineSpacing; }
    void SetLineSpacing(float spacing);
    bool IsRichText() const { return m_RichText; }
    void SetRichText(bool on);
    HorizontalOverflow Sideways() const { return m_HorizontalOverflow; }
    void SetSideways(HorizontalOverflow mode);
    VerticalOverflow Downwards() const { return m_VerticalOverflow; }
    void SetDownwards(VerticalOverflow mode);

    // Takes the largest font size from min to max at which everything fits.
    bool IsBestFit() const { return m_BestFit; }
    void SetBestFit(bool on);
    int BestFitMin() const { return m_BestFitMin; }
    void SetBestFitMin(int size);
    int BestFitMax() const { return m_BestFitMax; }
    void SetBestFitMax(int size);

    // Screen pixels in one unit: what the results of the generators are divided by.
    float PixelsPerUnit() const;

    // In units, for layouts and scripts.
    virtual float PreferredWidth();
    virtual float PreferredHeight();
    float MinSize(RectAxis) override { return 0; }
    float PreferredSize(RectAxis axis) final { return axis == RectAxis::Horizontal ? PreferredWidth() : PreferredHeight(); }

    // What the text is laid out with in a rectangle of this size. Callers change single settings before they generate.
    TextSettings SettingsFor(Vector2 extents) const;
    // The one whose result is shown, and one for questions, so that these never change what is drawn.
    TextGenerator& MeshGenerator() { return m_MeshGenerator; }
    TextGenerator& LayoutGenerator() { return m_LayoutGenerator; }

    // Of the last mesh.
    Texture* MainTexture() const override { return m_MeshGenerator.GlyphTexture(); }

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    void FillMesh(VertexBuffer& mesh) override { FillWith(mesh, m_Text); }
    // Shows this string for once. Without a font the mesh stays as it is.
    void FillWith(VertexBuffer& mesh, std::string_view text);

    // How far everything is moved so that the text lies on whole pixels; 0 unless the canvas snaps to them.
    Vector2 PixelOffset() const;

    // Held by a fill that uses the mesh generator: meanwhile news of the font's picture are ignored, and at the end the
    // text shows the picture that its glyphs are in.
    class Filling {
    public:
        explicit Filling(Text& text);
        ~Filling();
        Filling(const Filling&) = delete;
        Filling& operator=(const Filling&) = delete;

    private:
        Text& m_Text;
        const Texture* const m_Shown;
    };

private:
    static const Class<Text> s_Class;

    static void FollowFont(Font* font);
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

    TextGenerator m_MeshGenerator, m_LayoutGenerator;
    bool m_IsFilling = false;
};
