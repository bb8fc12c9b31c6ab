/*
 * Makes textures from texels, or by name from a sprite; a name without a sprite gives null.
 */
#include "platform/drawing/texture.h"

#include "platform/art/sprite.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

std::unique_ptr<Asset> Load(const std::string& name) {
    const Sprite* sprite = FindAsset<Sprite>(name);
    return sprite ? std::make_unique<Texture>(sprite->Paint(2)) : nullptr;
}

}  // namespace

const ObjectType<Texture> Texture::Type{"Texture", LoadedBy{&Load}};

// The size must be taken before the texels are moved into the waiting list.
Texture::Texture(Texels texels) {
    *_surface = {.Width = texels.Width, .Height = texels.Height, .Repeats = true, .HasSmallerCopies = true};
    _surface->Waiting.push_back({0, 0, std::move(texels)});
}

}  // namespace Vantrell
