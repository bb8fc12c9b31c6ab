// How triangles become pixels: a shader, and values for its properties. One in a file is shared by all who name it:
//   {"asset": "Material", "_shader": "UI/Gradient", "_colors": {"_ColorTop": "#7FD8FF"}, "_floats": {"_Middle": 0.4}}
// Whoever wants to change it for themselves keeps a Copy, or sets the overrides of their renderer.
#pragma once

#include <map>
#include <optional>

#include "platform/drawing/texture.h"
#include "platform/gpu/shader.h"

namespace Vantrell {

template <class Value>
using ByName = std::map<std::string, Value, std::less<>>;

struct MaterialValues {
    ByName<Color> Colors;  // and other vectors of four numbers
    ByName<float> Floats;
    ByName<Ref<Texture>> Textures;

    bool IsEmpty() const { return Colors.empty() && Floats.empty() && Textures.empty(); }
};

class Material final : public Asset {
public:
    static const ObjectType<Material> Type;

    Material() = default;
    explicit Material(std::string_view shaderName) : _shader(FindAsset<Shader>(shaderName)) {}
    std::unique_ptr<Material> Copy() const;

    Shader* GetShader() const { return _shader; }  // without one nothing is drawn
    void SetShader(Shader* shader) { _shader = shader; }
    bool HasProperty(std::string_view name) const;

    // What was set, else the shader's own value.
    Color GetColor(std::string_view name) const;
    float GetFloat(std::string_view name) const;
    Texture* GetTexture(std::string_view name) const;
    void SetColor(const std::string& name, Color color) { _colors[name] = color; }
    void SetFloat(const std::string& name, float number) { _floats[name] = number; }
    void SetTexture(const std::string& name, Texture* texture) { _textures[name] = texture; }

    int GetQueue() const;
    void SetQueue(std::optional<int> queue) { _queue = queue; }  // none: the shader's

    // The shader finds each keyword defined.
    const std::vector<std::string>& GetKeywords() const { return _keywords; }
    void SetKeyword(const std::string& keyword, bool isOn);

private:
    void Check(JsonMistakes& mistakes) const;
    std::array<float, 4> GetDefault(std::string_view name) const;

    Ref<Shader> _shader;
    ByName<Color> _colors;
    ByName<float> _floats;
    ByName<Ref<Texture>> _textures;
    std::optional<int> _queue;
    std::vector<std::string> _keywords;
};

}  // namespace Vantrell
