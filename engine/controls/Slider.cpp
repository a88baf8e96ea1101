/*
 * Adds a fill to the track's handle: whenever the base shows the value, ShowValue also fills a
 * filled image to that amount, or else stretches the fill's rectangle from the track's beginning
 * to the value.
 */
#include "engine/controls/Slider.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

void Slider::SetFill(RectTransform* fill) {
    m_Fill = fill;
    ShowValue();
}

void Slider::ShowValue() {
    TrackControl::ShowValue();
    if (!m_Fill)
        return;
    Image* const image = m_Fill->GetSceneObject().GetComponent<Image>();
    if (image && image->Type() == ImageType::Filled)
        image->SetFillAmount(Value());
    else
        Span(*m_Fill, 0, Value());
}

const Class<Slider> Slider::s_Class("Slider", [](Builder<Slider>& c) {
    c.Base<TrackControl>();
    c.Field("Fill", &Slider::m_Fill, &Slider::SetFill);
});
