/*
 * Keeps a grid of coloured cells and sends it to the terminal as escape sequences. Drawing code
 * fills the cells, where writes outside the grid are dropped; the terminal then compares them row
 * by row with the picture it sent last. Constructing the terminal reserves the lines and hides the
 * cursor, each picture is drawn over the one before, and the destructor brings the cursor and the
 * default signal handling back.
 */
#include "play/terminal.h"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <iostream>
#include <span>
#include <sys/ioctl.h>
#include <unistd.h>
#include <utility>

#include "foundation/format.h"

namespace Vantrell::Play {

namespace {

constexpr int MostColumns = 160;
constexpr int MostRows = 32;

// A signal handler may write little else than this type. It merely sets the flag, and the race
// loop asks for it once a frame.
volatile std::sig_atomic_t interrupted = 0;

// A string_view must not be built from null, so an unset variable reads as empty.
std::string_view Environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

int Channel(Rgb color, int shift) { return color >> shift & 0xff; }

// The nearest of the 6 x 6 x 6 colours that every terminal has; their steps are 0, 95, 135, 175, 215, 255.
int PaletteIndex(Rgb color) {
    // 114 gives 79 / 40 = 1 and 115 gives 80 / 40 = 2, as the border between 95 and 135 lies
    // there. The step from 0 to 95 is wider, so its border of 48 is tested apart, and 48 to 74 are
    // raised to 1.
    const auto step = [&](int shift) {
        const int value = Channel(color, shift);
        return value < 48 ? 0 : std::max(1, (value - 35) / 40);
    };
    return 16 + 36 * step(16) + 6 * step(8) + step(0);
}

}  // namespace

// A share of 0 gives from and 1 gives to. Outside that range a channel could spill into its
// neighbours.
Rgb Mix(Rgb from, Rgb to, double share) {
    Rgb mixed = 0;
    for (const int shift : {0, 8, 16}) {
        mixed |= static_cast<Rgb>(Channel(from, shift) + (Channel(to, shift) - Channel(from, shift)) * share) << shift;
    }
    return mixed;
}

Cells::Cells(int columns, int rows, Rgb background)
    : Columns(columns), Rows(rows), _cells(static_cast<size_t>(columns * rows), {background, background}) {}

Cells::Cell* Cells::At(int column, int row) {
    return column >= 0 && column < Columns && row >= 0 && row < Rows ? &_cells[row * Columns + column] : nullptr;
}

// The shift takes line -1 to row -1, which is dropped; a division would round it to row 0.
void Cells::SetPixel(int x, int y, Rgb color) {
    if (Cell* cell = At(x, y >> 1)) (y & 1 ? cell->Lower : cell->Upper) = color;
}

void Cells::Write(int column, int row, std::string_view ascii, Rgb color) {
    for (const char letter : ascii) {
        // The column advances outside the grid too, so a text that starts left of it still shows
        // its tail in the right place.
        if (Cell* cell = At(column++, row)) *cell = {cell->Upper, cell->Lower, letter, color};
    }
}

bool Terminal::IsPresent() { return isatty(STDOUT_FILENO) && Environment("TERM") != "dumb"; }

Terminal::Terminal() : _hasAllColors(Environment("COLORTERM") == "truecolor" || Environment("COLORTERM") == "24bit") {
    winsize size{};
    // One row is kept back because the cursor rests below the picture. If the size can't be read,
    // the defaults stay.
    if (ioctl(STDOUT_FILENO, TIOCGWINSZ, &size) == 0 && size.ws_col > 0 && size.ws_row > 1) {
        _columns = std::min<int>(size.ws_col, MostColumns);
        _rows = std::min<int>(size.ws_row - 1, MostRows);
    }
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { interrupted = 1; });
    // The empty lines scroll the screen to make room, since Show first moves up by that many.
    std::cout << "\x1b[?25l" << std::string(_rows, '\n');
}

Terminal::~Terminal() {
    std::cout << "\x1b[0m\x1b[?25h" << std::flush;
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, SIG_DFL);
}

bool Terminal::WasInterrupted() const { return interrupted; }

// The cells must have the terminal's columns and rows, as the rows are cut out by its own numbers.
void Terminal::Show(const Cells& cells) {
    std::string out = Format("\r\x1b[{0}A", _rows);
    constexpr Rgb none = ~Rgb{0};
    Rgb ink = none, paper = none;
    const auto choose = [&](Rgb& current, Rgb wanted, int code) {
        // Sends a colour just when it changes. The starting value has bits above the 24 of a
        // colour, so the first one is sent in any case.
        if (std::exchange(current, wanted) == wanted) return;
        out += _hasAllColors ? Format("\x1b[{0};2;{1};{2};{3}m", code, Channel(wanted, 16), Channel(wanted, 8),
                                      Channel(wanted, 0))
                             : Format("\x1b[{0};5;{1}m", code, PaletteIndex(wanted));
    };
    for (int row = 0; row < _rows; ++row) {
        const auto line = std::span(cells._cells).subspan(row * _columns, _columns);
        // An unchanged row sends no cells; the line break alone moves past it.
        const bool isShown = !_shown.empty() && std::equal(line.begin(), line.end(), _shown.begin() + row * _columns);
        for (const Cells::Cell& cell : line.first(isShown ? 0 : _columns)) {
            choose(paper, cell.Lower, 48);
            if (cell.Letter) {
                choose(ink, cell.LetterColor, 38);
                out += cell.Letter;
            } else if (cell.Upper != cell.Lower) {
                // The half block paints its upper half in the ink and leaves the lower half to the
                // paper.
                choose(ink, cell.Upper, 38);
                out += "▀";
            } else {
                out += ' ';
            }
        }
        out += "\r\n";
    }
    _shown = cells._cells;
    std::cout << out << "\x1b[0m" << std::flush;
}

}  // namespace Vantrell::Play
