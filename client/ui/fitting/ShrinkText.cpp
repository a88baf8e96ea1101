/*
 * Draws a text at the largest whole font size at which all of it is visible. Drawing first fills
 * the text generator, then turns its result into glyphs, and last notes the line count, which
 * therefore belongs to the size that was chosen.
 */
#include "client/ui/fitting/ShrinkText.h"

#include "engine/base/Utf16.h"
#include "engine/object/Class.h"

#include <algorithm>

void ShrinkText::FillMesh(VertexBuffer& mesh) {
    if (!GetFont())
        return;
    const Filling filling(*this);
    FillGeneratorToFit();
    AddGlyphs(mesh);
    m_VisibleLines = Generator().LineCount();
}

void ShrinkText::FillGeneratorToFit() {
    TextSettings settings = SettingsFor(GetRectTransform().Size());
    // The loop below picks the size itself, so the generator mustn't fit it as well.
    settings.BestFit = false;
    if (!IsBestFit())
        return Generator().Generate(GetText(), settings);
    const auto units = static_cast<int>(Utf16::Length(GetText()));
    constexpr int Largest = 2000;
    const int smallest = std::max(BestFitMin(), 1);
    // Each size costs a full layout. If even the smallest one cuts the text off, the generator
    // keeps that last layout.
    for (settings.FontSize = std::min(BestFitMax(), Largest); settings.FontSize >= smallest; --settings.FontSize) {
        Generator().Generate(GetText(), settings);
        if (Generator().VisibleCount() == units)
            return;
    }
}

const Class<ShrinkText> ShrinkText::s_Class("ShrinkText", [](Builder<ShrinkText>& c) {
    c.Base<Text>();
    c.Property("VisibleLines", &ShrinkText::VisibleLines);  // the number of lines when the text was last drawn
});
