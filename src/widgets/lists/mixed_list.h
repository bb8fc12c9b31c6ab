// A recycling list whose rows are of several kinds, such as headings, friends and messages. Each kind has a model, a
// view and a template:
//   struct FriendModel : ModelBase { std::shared_ptr<Friend> Player; };
//   class FriendView : public ViewBase<FriendModel> {
//       void Update(const ModelBase& model) override { Root->GetComponent<FriendRow>()->Show(ModelToType(model)); }
//   };
//   void FriendList::OnCreate() { AddKind<FriendView>(_friendRow); Rows.Add(std::make_shared<FriendModel>()); }
// A list with one kind of row needs none of this: see platform/lists/row_models.h.
#pragma once

#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

#include "platform/lists/row_models.h"

namespace Vantrell::Game {

class MixedList;

struct ModelBase {
    virtual ~ModelBase() = default;
};

class AnyViewBase : public RowView {
public:
    virtual void Init(MixedList& /*parent*/) {}
    virtual void Update(const ModelBase& model) = 0;
    virtual bool IsValidForRecycle(const ModelBase& model) const = 0;

protected:
    [[noreturn]] static void RejectModel(const std::type_info& expected, const std::type_info& given);
};

template <std::derived_from<ModelBase> T>
class ViewBase : public AnyViewBase {
public:
    using Model = T;

    bool IsValidForRecycle(const ModelBase& model) const override { return dynamic_cast<const T*>(&model) != nullptr; }

    // Throws std::invalid_argument for a model of another kind.
    static const T& ModelToType(const ModelBase& model) {
        const T* fitting = dynamic_cast<const T*>(&model);
        if (!fitting) RejectModel(typeid(T), typeid(model));
        return *fitting;
    }
};

class MixedList : public RecyclingList {
public:
    static const ObjectType<MixedList> Type;

    // A model gets a view of the first kind that fits it.
    template <std::derived_from<AnyViewBase> View>
    void AddKind(Ref<SceneObject> rowTemplate) {
        _kinds.push_back([=, this](const ModelBase& model) -> std::unique_ptr<AnyViewBase> {
            return dynamic_cast<const typename View::Model*>(&model) ? MakeView<View>(*rowTemplate) : nullptr;
        });
    }

    RowModels<std::shared_ptr<ModelBase>> Rows{*this};  // none is null

private:
    std::unique_ptr<RowView> CreateViewsHolder(int itemIndex) final;
    void UpdateViewsHolder(RowView& view) final;
    bool IsRecyclable(const RowView& view, int itemIndex) const final;

    std::vector<std::function<std::unique_ptr<AnyViewBase>(const ModelBase&)>> _kinds;
};

}  // namespace Vantrell::Game
