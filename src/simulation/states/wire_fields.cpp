/*
 * Rebuilds full frame numbers from a received window, keeping the prediction where its low bits
 * agree.
 */
#include "simulation/states/wire_fields.h"

#include <algorithm>

namespace Vantrell::Qelm {

Vector2D LiftWindow(Vector2D received, Vector2D predicted, int currentFrame) {
    constexpr int period = 4096;
    const int start = WindowFrame(received.X), end = WindowFrame(received.Y);
    if (start == WindowFrame(predicted.X) && end == WindowFrame(predicted.Y)) return predicted;
    if (start == 0 && end == 0) return {};

    // At frame 5000 a start of 100 becomes 4196.
    const int liftedStart = start + std::max(currentFrame - start, 0) / period * period;
    // Start 4090 and end 10 give 16 frames across the wrap.
    const int length = (end - start + period) % period;
    return {Fixed::FromRaw(liftedStart), Fixed::FromRaw(liftedStart + length)};
}

}  // namespace Vantrell::Qelm
