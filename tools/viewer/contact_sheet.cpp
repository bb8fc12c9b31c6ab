/*
 * Lays the pictures out on a screen of their own and takes one picture of it. The screen opens a
 * scene with a bare canvas, to which each picture adds a caption and, below it, an image, in a
 * grid of three columns.
 */
#include "contact_sheet.h"

#include "platform/canvas/image.h"
#include "platform/drawing/texture.h"
#include "support/screens/test_screen.h"

namespace Vantrell {

namespace {

constexpr int columns = 3, pictureWidth = 640, gap = 12, captionHeight = 34;  // pixels

template <class Look>
Look& AddLook(SceneObject& sheet, Vector2 fromUpperLeft, Vector2 size) {
    SceneObject* object = SceneObject::Create("Cell", &sheet);
    // The offsets count down from the upper left, while the layout counts up, hence the minus.
    object->GetTransform().SetLayout({{0, 1}, {0, 1}, {0, 1}, {fromUpperLeft.X, -fromUpperLeft.Y}, size});
    return *object->AddComponent<Look>();
}

}  // namespace

Picture MakeContactSheet(std::span<const NamedPicture> pictures) {
    const int pictureHeight = pictureWidth * pictures[0].Picture.Height / pictures[0].Picture.Width;
    const int cellWidth = pictureWidth + gap, cellHeight = pictureHeight + captionHeight;
    // Rounds up: 7 pictures take 3 rows.
    const int rows = (static_cast<int>(pictures.size()) + columns - 1) / columns;
    TestScreen screen(columns * cellWidth + gap, rows * cellHeight + gap);
    screen.Stage.Files["scenes/sheet.json"] =
        R"({"name": "Sheet", "objects": [{"name": "Sheet", "components": [{"component": "Canvas", "_scaling": "Pixels"}]}]})";
    screen.Stage.Open("Sheet");
    SceneObject& sheet = *screen.Stage.Find("Sheet");

    // The images get bare pointers, so the textures must live until the picture is taken.
    std::vector<std::unique_ptr<Texture>> textures;
    for (const auto& [name, picture] : pictures) {
        // The fifth picture has index 4 and lies in column 1 of row 1, 12 + 652 = 664 pixels from
        // the left.
        const int index = static_cast<int>(textures.size());
        const Vector2 corner(float(gap + index % columns * cellWidth), float(index / columns * cellHeight));
        Text& caption = AddLook<Text>(sheet, corner, {pictureWidth, captionHeight});
        caption.SetSize(20);
        caption.SetText(name);
        textures.push_back(std::make_unique<Texture>(Texels::FromPicture(picture)));
        AddLook<TextureImage>(sheet, corner + Vector2(0, captionHeight), {pictureWidth, float(pictureHeight)})
            .SetTexture(textures.back().get());
    }
    return screen.TakePicture();
}

}  // namespace Vantrell
