/*
 * Reads path data from left to right in one pass and draws it into an Outline as it goes. Read
 * picks the next command letter, or carries on with the last one when a number follows directly,
 * and Run takes the numbers which that command needs and passes them on in absolute coordinates.
 * The pen, the start of the contour, the last control point and the last kind outlive a command,
 * as relative, closing and smooth ones build on them. Input that doesn't fit ends the reading with
 * an exception.
 */
#include <cctype>
#include <charconv>
#include <stdexcept>

#include "foundation/format.h"
#include "platform/art/outline.h"

namespace Vantrell {

namespace {

class PathReader {
public:
    explicit PathReader(std::string_view path) : _path(path) {}

    Outline Read() {
        char command = 0;
        while (SkipBlanks()) {
            if (std::isalpha(static_cast<unsigned char>(_path[_at]))) {
                if (!command && _path[_at] != 'M' && _path[_at] != 'm') Fail("M");
                command = _path[_at++];
            } else if (command == 'M' || command == 'm') {
                command = command == 'M' ? 'L' : 'l';
            } else if (!command || command == 'Z' || command == 'z') {
                Fail("a command");
            }
            Run(command);
        }
        return _outline;
    }

private:
    void Run(char command) {
        const Vector2 origin = std::islower(command) ? _pen : Vector2();
        // The braces make the two calls run from left to right, so X is read before Y; parentheses
        // would leave that order open.
        const auto point = [&] { return origin + Vector2{Number(), Number()}; };
        const char kind = static_cast<char>(std::toupper(command));
        // S and T go on in the direction in which a curve of their own kind ended.
        const auto mirrored = [&](std::string_view kinds) {
            return kinds.find(_lastKind) == kinds.npos ? _pen : _pen * 2 - _control;
        };
        if (kind == 'M') {
            _outline.MoveTo(_pen = _start = point());
        } else if (kind == 'L') {
            _outline.LineTo(_pen = point());
        } else if (kind == 'H') {
            _outline.LineTo(_pen = {origin.X + Number(), _pen.Y});
        } else if (kind == 'V') {
            _outline.LineTo(_pen = {_pen.X, origin.Y + Number()});
        } else if (kind == 'C' || kind == 'S') {
            // For S this has to come before _control is overwritten, as it mirrors the old one:
            // with the pen at (10, 0) and the control at (8, 3), the curve sets out towards (12,
            // -3).
            const Vector2 first = kind == 'C' ? point() : mirrored("CS");
            _control = point();
            _outline.CurveTo(first, _control, _pen = point());
        } else if (kind == 'Q' || kind == 'T') {
            _control = kind == 'Q' ? point() : mirrored("QT");
            _outline.CurveTo(_control, _pen = point());
        } else if (kind == 'A') {
            const Vector2 radii{Number(), Number()};
            const float tilt = Number(), isLarge = Number(), hasRisingAngle = Number();
            _outline.ArcTo(radii, tilt, isLarge != 0, hasRisingAngle != 0, _pen = point());
        } else if (kind == 'Z') {
            _outline.Close();
            _pen = _start;
        } else {
            // Read has already stepped past the letter, and the message is to point at it.
            --_at;
            Fail("one of MLHVCSQTAZ");
        }
        _lastKind = kind;
    }

    // Whether anything is left.
    bool SkipBlanks() {
        _at = std::min(_path.find_first_not_of(" ,\t\n", _at), _path.size());
        return _at < _path.size();
    }

    float Number() {
        SkipBlanks();
        float number = 0;
        // Stops at the first character that can't belong to the number, so "10-5" gives 10 and
        // then -5.
        const auto [end, error] = std::from_chars(_path.data() + _at, _path.data() + _path.size(), number);
        if (error != std::errc() || !std::isfinite(number)) Fail("a number");
        _at = end - _path.data();
        return number;
    }

    [[noreturn]] void Fail(std::string_view expected) const {
        throw std::runtime_error(Format("{0} was expected at character {1} of the path", expected, _at + 1));
    }

    std::string_view _path;
    size_t _at = 0;
    Outline _outline;
    Vector2 _pen, _start, _control;
    char _lastKind = 'M';
};

}  // namespace

Outline Outline::FromPath(std::string_view path) { return PathReader(path).Read(); }

}  // namespace Vantrell
