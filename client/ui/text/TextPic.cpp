#include "client/ui/text/TextPic.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/UIConfig.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/Utf16.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/text/PictureTag.h"
#include "engine/ui/Image.h"
#include "engine/ui/VertexBuffer.h"

// Errors are logged and not thrown: the caller is in the middle of changing the text or its rectangle, and has to finish that.
void TextPic::SetVerticesDirty() {
    Text::SetVerticesDirty();
    Attempt([this] { UpdateQuadImage(); });
}

// Pictures

void TextPic::UpdateQuadImage() {
    const int update = ++m_Updates;
    m_OutputText = HrefInfo::GetOutputText(GetText(), m_HrefInfos);
    m_QuadVertexIndices.clear();
    std::erase_if(m_QuadImages, [](const Ref<Image>& image) { return !image; });
    std::size_t byte = 0, unit = 0;
    for (const PictureTag& quad : FindPictures(m_OutputText)) {
        unit += Utf16::Length(std::string_view(m_OutputText).substr(byte, quad.Start - byte));
        byte = quad.Start;
        Image& image = ImageFor(m_QuadVertexIndices.size());
        m_QuadVertexIndices.push_back(static_cast<int>(4 * unit + 3));
        Show(quad, image);
        if (update != m_Updates)  // Show has led to another call of this function, which has done everything: `quad` isn't valid any more
            return;
    }
    for (std::size_t i = m_QuadVertexIndices.size(); i < m_QuadImages.size(); ++i)
        if (m_QuadImages[i])
            m_QuadImages[i]->SetEnabled(false);
}

Image& TextPic::ImageFor(std::size_t quad) {
    if (m_QuadImages.empty())
        for (Component* image : GetSceneObject().GetComponentsInChildren(Class<Image>::Info()))
            m_QuadImages.emplace_back(static_cast<Image*>(image));
    if (m_QuadImages.size() <= quad) {
        SceneObject& object = *SceneObject::Create("Image");
        object.SetLayer(GetSceneObject().Layer());
        RectTransform::OfOrMake(object).SetParent(&GetRectTransform(), false);
        m_QuadImages.emplace_back(object.AddComponent<Image>());
    }
    return *m_QuadImages[quad];
}

void TextPic::Show(const PictureTag& quad, Image& image) {
    bool isKnown = true;
    if (!image.GetSprite() || image.GetSprite()->Name() != quad.Name) {
        const UIConfig::Entry row = UIConfig::GetUIConfig(Trim(quad.Name));
        if (const Ref packs = AssetBundleModule::GetInst(); packs && row) {
            image.SetAwaitsSprite(true);
            packs->LoadSprite(row->Kind(), row->ID(), {&image, &Image::SetSprite}, true);
        }
        isKnown = row != nullptr;
        if (!isKnown && m_UnknownPictures.emplace(quad.Name).second)
            Log::Warning(Format("No table has the picture \"{0}\" for the text of \"{1}\".", quad.Name, GetSceneObject().Name()));
    }
    const float size = quad.Size < 0 ? static_cast<float>(FontSize()) : quad.Size;
    image.GetRectTransform().SetSize(RectAxis::Horizontal, size);
    image.GetRectTransform().SetSize(RectAxis::Vertical, size);
    image.SetEnabled(isKnown || image.GetSprite());  // without a sprite, it would be a white square
}

// Mesh

void TextPic::FillMesh(VertexBuffer& mesh) {
    FillWith(mesh, m_OutputText);
    for (std::size_t i = 0; i < m_QuadVertexIndices.size(); ++i) {
        Image* const image = m_QuadImages[i].Get();
        if (image && m_QuadVertexIndices[i] < mesh.VertexCount())
            PlaceImage(*image, mesh, m_QuadVertexIndices[i]);
        else if (image)  // behind the last line that there is room for
            image->SetEnabled(false);
    }
    m_QuadVertexIndices.clear();
    for (HrefInfo& link : m_HrefInfos)
        link.FindBoxes(mesh, link.startIndex, link.endIndex);
}

void TextPic::PlaceImage(Image& image, VertexBuffer& mesh, int lastVertex) {
    Vertex corner = mesh.GetVertex(lastVertex);
    RectTransform& rect = image.GetRectTransform();
    const float width = rect.Size().x;
    const Vector2 middle{width * 0.5f + corner.Position.x + width * 0.125f, corner.Position.y + 10};
    rect.SetLocalPosition(Vector3(middle - rect.GetRect().Center()));
    // Shrinks the quad of the gap to a point, so that it draws nothing.
    corner.Position = mesh.GetVertex(lastVertex - 3).Position;
    for (int i = lastVertex; i > lastVertex - 3; --i)
        mesh.SetVertex(i, corner);
}

// Links

void TextPic::OnPointerClick(PointerEvent& event) {
    const RectTransform& rect = GetRectTransform();
    const Vector2 point = rect.ScreenToLocalPoint(event.Position, event.PressCamera.Get()).value_or(Vector2());
    const Vector3 place = rect.ScreenToWorldPoint(event.Position, event.PressCamera.Get()).value_or(Vector3());
    if (const auto hit = HrefInfo::Find(m_HrefInfos, point)) {
        const Vector2 middle = hit->Box.Center(), middleOfText = rect.GetRect().Center();
        onHrefClick(hit->Name);
        luaFunction(hit->Name, middle, place, middleOfText);
    }
}

const Class<TextPic> TextPic::s_Class("TextPic", [](Builder<TextPic>& c) {
    c.Base<Text>();
    c.Field("onHrefClick", &TextPic::onHrefClick);
    // Called after onHrefClick, with the link's name, the middle of the link's words on the line that was clicked, the
    // place of the click in world space, and the middle of the text's rectangle. Both middles are in the text's own
    // coordinates.
    c.Variable("luaFunction", &TextPic::luaFunction);
    c.Function("OnPointerClick", &TextPic::OnPointerClick);
    c.Property("preferredWidth", &TextPic::PreferredWidth);
    c.Property("preferredHeight", &TextPic::PreferredHeight);
});
