/*
 * Ties each setting to a field of the asset and marks it as required, so a new member needs its
 * own line here to be read.
 */
#include "app/services/service_settings.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<ServiceSettings> ServiceSettings::Type{
    "ServiceSettings",
    Required<&ServiceSettings::InviteAddress>(),
    Required<&ServiceSettings::LinkDomain>(),
    Required<&ServiceSettings::BundleId>(),
    Required<&ServiceSettings::StoreId>(),
    Required<&ServiceSettings::AdAppKey>(),
    Required<&ServiceSettings::AdChildDirectedKeys>(),
};

}  // namespace Vantrell::Game
