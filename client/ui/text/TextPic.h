#pragma once

#include "client/ui/text/HrefInfo.h"
#include "engine/events/EventHandlers.h"
#include "engine/ui/Text.h"

#include <set>
#include <string>
#include <vector>

class Image;
struct PictureTag;

// A text with pictures and links in it:
//
//     10 <quad name=coin size=24 width=1.25 /> in the <a href=shop>shop</a>
//
// Pictures come from the picture tables, by the name of their asset. Their middle is always 10 units above the line on which
// the letters stand, so a size of about 20 looks right. With a width of 1.25, they are in the middle of the gap that the text
// leaves for them. Each is shown by an image on a child of the text; children that a template brings along are used first.
class TextPic : public Text, public PointerClickHandler {
public:
    Event<std::string> onHrefClick;  // gets the name of the link
    Callback<void(const std::string&, Vector2, Vector3, Vector2)> luaFunction;

    void SetVerticesDirty() override;
    void OnPointerClick(PointerEvent& event) override;
    float PreferredWidth() override { return WidthOf(m_OutputText); }    // in units, without wrapping
    float PreferredHeight() override { return HeightOf(m_OutputText); }  // in units, at the present width

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<TextPic> s_Class;

    void UpdateQuadImage();
    Image& ImageFor(std::size_t quad);
    void Show(const PictureTag& quad, Image& image);
    void PlaceImage(Image& image, VertexBuffer& mesh, int lastVertex);

    std::string m_OutputText;  // without the tags of links
    std::vector<HrefInfo> m_HrefInfos;
    std::vector<Ref<Image>> m_QuadImages;   // one for each picture in the text; further ones are disabled
    std::vector<int> m_QuadVertexIndices;   // the last vertex of each picture's place, until the mesh is made
    std::set<std::string> m_UnknownPictures;  // names for which a warning was logged
    int m_Updates = 0;                        // calls of UpdateQuadImage, to notice when one runs inside another
};
