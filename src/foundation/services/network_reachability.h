// How the device gets into the network.
#pragma once

#include <string_view>

namespace Vantrell {

enum class NetworkReachability { NotReachable, ViaCarrierDataNetwork, ViaLocalAreaNetwork };

namespace Utils::Extensions {

constexpr std::string_view ToShortName(NetworkReachability reachability) {
    if (reachability == NetworkReachability::NotReachable) return "NotReachable";
    return reachability == NetworkReachability::ViaCarrierDataNetwork ? "Mobile" : "Wifi";
}

}  // namespace Utils::Extensions

}  // namespace Vantrell
