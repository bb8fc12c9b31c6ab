// A terminal as a small screen: each character cell shows two coloured pixels, one above the other, or a letter.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell::Play {

using Rgb = uint32_t;  // 0xRRGGBB
Rgb Mix(Rgb from, Rgb to, double share);

// Rows count from the top. What lies outside is dropped.
class Cells {
public:
    Cells(int columns, int rows, Rgb background);

    void SetPixel(int x, int y, Rgb color);  // two pixels to a row
    void Write(int column, int row, std::string_view ascii, Rgb color);

    const int Columns;
    const int Rows;

private:
    friend class Terminal;
    struct Cell {
        Rgb Upper;
        Rgb Lower;
        char Letter = 0;
        Rgb LetterColor = 0;
        bool operator==(const Cell&) const = default;
    };
    Cell* At(int column, int row);

    std::vector<Cell> _cells;
};

// Takes lines below the cursor and draws into them again and again. The last picture stays when it ends.
class Terminal {
public:
    static bool IsPresent();
    Terminal();
    ~Terminal();
    Terminal(const Terminal&) = delete;

    int Columns() const { return _columns; }
    int Rows() const { return _rows; }
    bool WasInterrupted() const;
    void Show(const Cells& cells);  // of the terminal's size; only the rows that changed are sent

private:
    int _columns = 80;
    int _rows = 23;
    bool _hasAllColors;
    std::vector<Cells::Cell> _shown;
};

}  // namespace Vantrell::Play
