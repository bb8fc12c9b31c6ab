/*
 * Shows one message with its attachments and swaps places with _main. Set stores the record, fills
 * the widgets and activates the object; from then on OnLateFrame compares the record with the
 * model and refills, replaces or hides the view. Claiming and deleting go through Messages, and a
 * claim shows here only once the model has changed.
 */
#include "ui/social/inbox/message_viewer.h"

#include "foundation/text/terms.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "ui/rewards/item_view.h"
#include "ui/social/inbox/messages.h"
#include "widgets/popups/popup.h"

namespace Vantrell::Game {

const ObjectType<MessageViewer> MessageViewer::Type{
    "MessageViewer",
    Field<&MessageViewer::_main>(),
    Required<&MessageViewer::_header>(),
    Required<&MessageViewer::_body>(),
    Required<&MessageViewer::_highlight>(),
    Required<&MessageViewer::_attachments>(),
    Required<&MessageViewer::_itemContainer>(),
    Required<&MessageViewer::_itemTemplate>(),
    Required<&MessageViewer::_claimButton>(),
    Required<&MessageViewer::_deleteButton>(),
    Operation<&MessageViewer::Hide>(),
    Operation<&MessageViewer::ClaimItems>(),
    Operation<&MessageViewer::Delete>(),
};

// The screen's back button closes the letter first.
void MessageViewer::OnEnable() {
    _popup = GetObject()->GetComponentInParent<Popup>();
    if (_popup) _popup->SetBackAction([this] { Hide(); });
}

void MessageViewer::OnDisable() {
    // The action captures this, so it must not outlast the enabled view.
    if (_popup) _popup->SetBackAction({});
}

void MessageViewer::Set(std::shared_ptr<DirectMessage> message) {
    _message = std::move(message);
    _header->Set(_message);
    _body->SetText(Utils::Extensions::TryApplyTranslation(_message->Body));
    PopulateAttachments();
    // Comes last, so that the letter appears already filled.
    SetActive(true);
}

void MessageViewer::SetActive(bool active) {
    GetObject()->SetActive(active);
    if (_main) _main->SetActive(!active);
}

// A fresh inbox from the server has new records, and the client's own go with their chests.
void MessageViewer::OnLateFrame() {
    if (Storage::DirectMessages->Messages.Contains(_message)) {
        // The claim button stands for the state last drawn. Only if it differs from the message,
        // as after a claim, are the tiles built anew.
        if (_claimButton->IsActiveSelf() != _message->HasUnclaimedReward()) PopulateAttachments();
        return;
    }
    // A new record with the same Id continues the letter; no match means that the message is gone.
    const DirectMessages::Message renewed = Storage::DirectMessages->TryFind(_message->Id);
    renewed ? Set(renewed) : Hide();
}

void MessageViewer::PopulateAttachments() {
    const bool hasItems = _message->HasUnclaimedReward(), hasHighlight = !_message->Highlight.empty();
    // Destroyed at once, so that the clones below don't join old tiles when the letter is filled
    // again.
    for (SceneObject* tile : _itemContainer->GetChildren()) tile->DestroyNow();
    // A claimed reward gives an empty set and thus no tiles. The conditional yields a temporary,
    // which the loop keeps alive.
    for (const auto& [productId, amount] : hasItems ? _message->Reward : ItemCounts()) {
        const Product* product = StoreConfiguration::GetProduct(productId);
        // An unknown product gets no tile, but the claim button still shows, as that depends on
        // the message alone.
        if (!product) continue;
        auto& tile = *_itemTemplate->Clone(_itemContainer)->GetComponent<ItemView>();
        tile.Set(*product, amount, /*summary=*/true, /*muteSound=*/false);
    }
    _itemContainer->SetActive(hasItems);
    _highlight->SetText(Utils::Extensions::TryApplyTranslation(_message->Highlight));
    _highlight->GetObject()->SetActive(hasHighlight);
    _attachments->SetActive(hasItems || hasHighlight);
    _claimButton->SetActive(hasItems);
    _deleteButton->SetActive(!hasItems);
}

void MessageViewer::ClaimItems() { Messages::Claim(*_message); }

void MessageViewer::Delete() {
    // _message keeps the record alive when the model drops it. A refused deletion leaves the
    // letter open.
    if (Messages::Delete(*_message)) Hide();
}

}  // namespace Vantrell::Game
