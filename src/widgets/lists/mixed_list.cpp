/*
 * Builds, fills and reuses rows of several kinds by asking the model's runtime type. Each
 * registered kind is a function that returns a view if the model fits, or null.
 */
#include "widgets/lists/mixed_list.h"

#include <stdexcept>

#include "foundation/format.h"
#include "foundation/text/class_name.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

std::string GetShortName(const std::type_info& type) {
    // "Game::FriendModel" gives "FriendModel". Without a colon, rfind returns npos, and adding 1
    // wraps to 0, which keeps the whole name.
    const std::string name = NameOfClass(type);
    return name.substr(name.rfind(':') + 1);
}

}  // namespace

const ObjectType<MixedList> MixedList::Type{"MixedList", RecyclingList::Type};

void AnyViewBase::RejectModel(const std::type_info& expected, const std::type_info& given) {
    throw std::invalid_argument(Format("Invalid Model Type for View Holder! Expected {0} but got {1}",
                                       GetShortName(expected), GetShortName(given)));
}

std::unique_ptr<RowView> MixedList::CreateViewsHolder(int itemIndex) {
    const ModelBase& model = *Rows[itemIndex];
    // Order of registration matters: a kind for a base model, added first, also takes models
    // derived from it.
    for (const auto& makeView : _kinds) {
        if (std::unique_ptr<AnyViewBase> view = makeView(model)) {
            view->Init(*this);
            return view;
        }
    }
    throw std::invalid_argument("Unknown Model Type: " + GetShortName(typeid(model)));
}

// The cast needs no check, as CreateViewsHolder makes nothing but AnyViewBase views.
void MixedList::UpdateViewsHolder(RowView& view) { static_cast<AnyViewBase&>(view).Update(*Rows[view.ItemIndex]); }

bool MixedList::IsRecyclable(const RowView& view, int itemIndex) const {
    return static_cast<const AnyViewBase&>(view).IsValidForRecycle(*Rows[itemIndex]);
}

}  // namespace Vantrell::Game
