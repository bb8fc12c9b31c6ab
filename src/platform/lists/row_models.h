// The models of a recycling list's rows: a vector that tells the list of each change. A member of that list:
//   RowModels<Friend> _data{*this};
#pragma once

#include <stdexcept>
#include <vector>

#include "platform/lists/recycling_list.h"

namespace Vantrell {

template <class Model>
class RowModels {
public:
    explicit RowModels(RecyclingList& list) : _list(list) {}

    int GetCount() const { return static_cast<int>(_models.size()); }
    // After changing one in place, Refresh the list.
    Model& operator[](int index) { return _models.at(index); }
    const Model& operator[](int index) const { return _models.at(index); }
    auto begin() const { return _models.begin(); }
    auto end() const { return _models.end(); }

    void Reset(std::vector<Model> models) {
        _models = std::move(models);
        _list.ResetItems(GetCount());
    }
    void Insert(int index, Model model) {
        if (index < 0 || index > GetCount()) throw std::out_of_range("No such place in the list");
        _models.insert(_models.begin() + index, std::move(model));
        _list.InsertItems(index, 1);
    }
    void Add(Model model) { Insert(GetCount(), std::move(model)); }
    void RemoveAt(int index) {
        if (index < 0 || index >= GetCount()) throw std::out_of_range("No such item in the list");
        _models.erase(_models.begin() + index);
        _list.RemoveItems(index, 1);
    }

private:
    RecyclingList& _list;
    std::vector<Model> _models;
};

}  // namespace Vantrell
