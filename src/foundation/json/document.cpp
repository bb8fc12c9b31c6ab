#include "foundation/json/document.h"

#include <utility>
#include <vector>

#include "foundation/format.h"

namespace Vantrell::Json {

namespace {

// Our files and messages stay far below it; a text nested much deeper would overflow the stack.
constexpr size_t deepest = 100;

// Puts the values in their places as the text is read. The library's own way searches the whole object for each key
// that it adds, which takes seconds for large maps.
class Builder : public Node::json_sax_t {
public:
    Node root;

    bool null() override { return Add(nullptr); }
    bool boolean(bool value) override { return Add(value); }
    bool number_integer(int64_t value) override { return Add(value); }
    bool number_unsigned(uint64_t value) override { return Add(value); }
    bool number_float(double value, const std::string&) override { return Add(value); }
    bool string(std::string& value) override { return Add(std::move(value)); }
    bool binary(Node::binary_t&) override { return false; }

    bool start_object(size_t) override { return Open(Node::object()); }
    bool start_array(size_t) override { return Open(Node::array()); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool key(std::string& key) override {
        _key = std::move(key);
        return true;
    }

    bool parse_error(size_t, const std::string&, const Node::exception& exception) override {
        // Without the library's own number, and without the value that it had read last: that may be a secret.
        std::string_view problem = exception.what();
        problem = problem.substr(0, problem.find("; last read"));
        problem.remove_prefix(problem.find("] ") + 2);
        throw JsonError(std::string(problem));
    }

private:
    bool Add(Node value) {
        NextPlace() = std::move(value);
        return true;
    }
    bool Open(Node value) {
        if (_open.size() == deepest) throw JsonError("the values are nested too deeply");
        Node& place = NextPlace();
        place = std::move(value);
        _open.push_back(&place);
        return true;
    }
    bool Close() {
        _open.pop_back();
        return true;
    }
    Node& NextPlace() {
        if (_open.empty()) return root;
        Node& parent = *_open.back();
        if (parent.is_array()) return parent.emplace_back(nullptr);
        return parent.get_ref<Node::object_t&>().emplace_back(std::move(_key), nullptr).second;
    }

    std::vector<Node*> _open;  // from the root inwards; only the last one grows, so the others stay where they are
    std::string _key;
};

}  // namespace

Node ParseDocument(std::string_view json, std::string_view source) {
    Builder builder;
    try {
        Node::sax_parse(json, &builder);
    } catch (const JsonError& error) {
        throw JsonError(Format("{0}: {1}", source, error));
    }
    return std::move(builder.root);
}

std::string ToJson(const Node& node, int indent) {
    return node.dump(indent, ' ', false, Node::error_handler_t::replace);
}

}  // namespace Vantrell::Json
