#include "platform/gpu/shader.h"

#include <algorithm>
#include <iomanip>
#include <sstream>

#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "foundation/text/numbers.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_reader.h"

namespace Vantrell {

namespace {

template <class Choice>
Choice Choose(const std::string& word, std::initializer_list<std::string_view> names) {
    const auto found = std::find(names.begin(), names.end(), word);
    if (found == names.end()) throw std::runtime_error(Format("{0} is unknown", word));
    return static_cast<Choice>(found - names.begin());
}

void ReadPragma(std::istream& words, Shader& shader) {
    std::string key, value;
    words >> key >> value;
    if (key == "blend") {
        shader.Blend = Choose<Shader::Blending>(value, {"Alpha", "Add", "Replace", "Nothing"});
    } else if (key == "depth") {
        shader.Depth = Choose<Shader::DepthUse>(value, {"Test", "Write", "Ignore"});
    } else if (key == "cull") {
        shader.Cull = Choose<Shader::Culling>(value, {"None", "Back", "Front"});
    } else if (key == "queue") {
        const auto queue = ParseNumber<int>(value);
        if (!queue) throw std::runtime_error("the queue must be a number");
        shader.Queue = *queue;
    } else {
        throw std::runtime_error(Format("{0} is unknown", key));
    }
}

std::string ReadText(const std::string& text, Shader& shader);

// Returns what of the line is GLSL.
std::string ReadLine(const std::string& line, Shader& shader) {
    std::string spaced = line;
    std::ranges::replace_if(
        spaced, [](char letter) { return std::string_view("=(),;").find(letter) != std::string_view::npos; }, ' ');
    std::istringstream words(spaced);
    std::string first, type, name;
    words >> first;
    if (first == "#pragma") {
        ReadPragma(words, shader);
        return {};
    }
    if (first == "#include") {
        words >> std::quoted(name);
        const auto text = Current<DataFiles>().Read("shaders/" + name);
        if (!text || text->find("#include") != text->npos) throw std::runtime_error(name + " can't be included");
        return ReadText(*text, shader);
    }
    if (first != "uniform" || !(words >> type >> name) || !name.starts_with('_')) return line;
    Shader::Property property{Choose<Shader::Property::Kind>(type, {"float", "vec4", "sampler2D"})};
    if (std::string constructor; type == "vec4") words >> constructor;
    for (float& part : property.Default) words >> part;
    shader.Properties[name] = property;
    return Format("uniform {0} {1};", type, name);
}

std::string ReadText(const std::string& text, Shader& shader) {
    std::string source;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) source += ReadLine(line, shader) + '\n';
    return source;
}

std::unique_ptr<Asset> LoadShader(const std::string& name) try {
    std::string path = DataPath("shaders", name, ".glsl");
    std::ranges::replace(path, ' ', '_');
    const auto own = Current<DataFiles>().Read(path), common = Current<DataFiles>().Read("shaders/common.glsl");
    if (!own || !common) return nullptr;
    auto shader = std::make_unique<Shader>();
    shader->Source = ReadText(*common + "#line 1\n" + *own, *shader);
    return shader;
} catch (const std::exception& error) {
    Core::Log::Loggers::Engine.Error("The shader {0} can't be read: {1}", name, error.what());
    return nullptr;
}

}  // namespace

const ObjectType<Shader> Shader::Type{"Shader", LoadedBy{&LoadShader}};

}  // namespace Vantrell
