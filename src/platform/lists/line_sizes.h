// How long the lines of a list are, and so where each begins. Lines that were never seen count with an estimate.
#pragma once

#include <vector>

namespace Vantrell {

class LineSizes {
public:
    int GetCount() const { return static_cast<int>(_sizes.size()); }
    void Reset(int count);
    void Insert(int line, int count);
    void Remove(int line, int count);

    void SetSpacing(float spacing);
    bool HasEstimate() const { return _estimate > 0; }
    void SetSize(int line, float size);  // the first that isn't 0 becomes the estimate
    float GetSize(int line) const { return _sizes[line] < 0 ? _estimate : _sizes[line]; }

    double GetStart(int line) const { return GetStarts()[line]; }  // also of the line after the last
    double GetEnd(int line) const { return GetStart(line) + GetSize(line); }
    double GetTotal() const { return _sizes.empty() ? 0 : GetEnd(GetCount() - 1); }
    int FindLineAt(double place) const;  // the first or last for a place outside

private:
    static constexpr float Unknown = -1;
    const std::vector<double>& GetStarts() const;

    std::vector<float> _sizes;
    float _estimate = 0;
    float _spacing = 0;
    mutable std::vector<double> _starts;  // empty: to be added up again
};

}  // namespace Vantrell
