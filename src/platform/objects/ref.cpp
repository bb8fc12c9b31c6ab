/*
 * Lets a Ref learn that its object is gone from a counted marker that can outlive the object.
 */
#include "platform/objects/ref.h"

namespace Vantrell {

namespace {
int64_t lastInstanceId = 0;
}

Referable::Referable() : _instanceId(++lastInstanceId) {}

Referable::~Referable() { Vanish(); }

void Referable::Vanish() {
    _hasVanished = true;
    if (!_marker) return;
    _marker->isOver = true;
    // Gives up the object's own share; a second call finds no marker.
    if (--_marker->holders == 0) delete _marker;
    _marker = nullptr;
}

AnyRef::AnyRef(const Referable* object) {
    if (!object || object->_hasVanished) return;
    if (!object->_marker) object->_marker = new Referable::Marker();
    _marker = object->_marker;
    ++_marker->holders;
}

}  // namespace Vantrell
