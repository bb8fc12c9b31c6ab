// The look of an object in a canvas: what fills its rectangle, and where it takes touches. An object has one.
// Shape, Image, TextureImage and Text are such looks; a new kind fills in Build and calls MarkLookChanged.
#pragma once

#include "platform/drawing/material.h"
#include "platform/gpu/mesh.h"
#include "platform/objects/component.h"

namespace Vantrell {

class MeshBuilder;

// A component beside a graphic can fill this in to give touches a shape of its own.
class HitShape {
public:
    virtual ~HitShape() = default;
    virtual bool ContainsTouch(Vector2 localPoint) const = 0;
};

class Graphic : public Component {
public:
    static const ObjectType<Graphic> Type;

    // Multiplies all colours of the look.
    Color GetColor() const { return _color; }
    void SetColor(Color color) { Change(_color, color); }
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

    // None is the usual case: looks without one are drawn together.
    Material* GetMaterial() const { return _material; }
    void SetMaterial(Material* material) { Change(_material, Ref(material)); }

    bool TakesTouches() const { return _takesTouches; }
    void SetTakesTouches(bool takesTouches) { _takesTouches = takesTouches; }
    bool IsHitAt(Vector2 localPoint) const;

    // In the object's coordinates.
    const Mesh& GetMesh(float pixelsPerUnit);
    virtual const Material* GetMeshMaterial() const { return _material; }
    int64_t GetLookVersion() const { return _lookVersion; }

protected:
    virtual void Build(MeshBuilder& builder) = 0;
    virtual bool Covers(Vector2 /*localPoint*/) const { return true; }  // asked within the rectangle
    virtual bool IsSameAtAllScales() const { return false; }

    bool IsTurned() const { return GetTransform().GetMatrix().Cells[1] != 0; }
    void MarkLookChanged() { ++_lookVersion; }
    // Whether the value is another one.
    template <class Value>
    bool Change(Value& field, const Value& value) {
        if (field == value) return false;
        field = value;
        MarkLookChanged();
        return true;
    }

    void OnEnable() override;
    void OnDisable() override;

private:
    void Check(JsonMistakes& mistakes) const;

    Color _color = Color::White;
    Ref<Material> _material;
    bool _takesTouches = true;
    float _touchMargin = 0;  // with one, the whole rectangle and so much around it takes touches

    int64_t _lookVersion = 1;
    Mesh _mesh;
    struct Built {
        int64_t lookVersion = 0;
        Rect rect{};
        float pixelsPerUnit = 0;
        bool isTurned = false;
        bool operator==(const Built&) const = default;
    } _built;
};

// Takes touches and shows nothing.
class TouchArea final : public Graphic {
public:
    static const ObjectType<TouchArea> Type;

private:
    void Build(MeshBuilder&) override {}
};

}  // namespace Vantrell
