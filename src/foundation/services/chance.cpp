/*
 * Supplies one random generator for the whole program, seeded from the system's random device when
 * Default is first called.
 */
#include "foundation/services/chance.h"

#include <random>

namespace Vantrell {

namespace {

class MachineChance : public Chance {
public:
    // The distribution includes both its ends, hence count - 1.
    int Next(int count) override { return std::uniform_int_distribution(0, count - 1)(_engine); }

private:
    std::mt19937 _engine{std::random_device{}()};
};

}  // namespace

Chance& Chance::Default() {
    static MachineChance chance;
    return chance;
}

}  // namespace Vantrell
