#pragma once

#include <cstdint>
#include <string>

namespace Engine {

// One stream of chance. The same seed gives the same numbers on every machine.
class RandomStream {
public:
    explicit RandomStream(std::uint64_t seed) { Seed(seed); }

    void Seed(std::uint64_t seed);

    int Int(int from, int to);          // never gives the end, unless the two are equal
    float Float(float from, float to);  // may give both ends
    float Float() { return Float(0, 1); }
    std::uint64_t Bits();

private:
    std::uint64_t state[4];
};

// The game's own chance. Each start has another seed, unless one is given.
namespace Random {

void Seed(std::uint64_t seed);  // all streams

int Int(int from, int to);
float Float(float from, float to);
std::string Guid();  // "6f9619ff-8b86-4d01-b42d-00cf4fc964ff"

// For what is only seen: particles, shakes, pitches. It may be asked more or less often without changing the game.
RandomStream& Cosmetic();

}  // namespace Random
}  // namespace Engine
