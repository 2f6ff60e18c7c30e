#include "engine/system/Random.h"

#include <bit>
#include <random>

#include "engine/system/Crypto.h"

namespace Engine {
namespace {

// SplitMix64: spreads a small seed over all bits.
std::uint64_t Spread(std::uint64_t& seed) {
    std::uint64_t bits = seed += 0x9E3779B97F4A7C15;
    bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
    return bits ^ bits >> 31;
}

struct Streams {
    RandomStream game{0};
    RandomStream names{0};  // of their own, so that a new identifier doesn't change what falls on the board
    RandomStream cosmetic{0};

    explicit Streams(std::uint64_t seed) { Seed(seed); }

    void Seed(std::uint64_t seed) {
        game.Seed(seed);
        names.Seed(Spread(seed));
        cosmetic.Seed(Spread(seed));
    }
};

Streams& Current() {
    static Streams streams(std::uint64_t{std::random_device{}()} << 32 | std::random_device{}());
    return streams;
}

}  // namespace

void RandomStream::Seed(std::uint64_t seed) {
    for (std::uint64_t& part : state) part = Spread(seed);
}

// xoshiro256**
std::uint64_t RandomStream::Bits() {
    const std::uint64_t result = std::rotl(state[1] * 5, 7) * 9;
    const std::uint64_t shifted = state[1] << 17;
    state[2] ^= state[0];
    state[3] ^= state[1];
    state[1] ^= state[2];
    state[0] ^= state[3];
    state[2] ^= shifted;
    state[3] = std::rotl(state[3], 45);
    return result;
}

int RandomStream::Int(int from, int to) {
    const std::int64_t span = std::int64_t{to} - from;
    if (span == 0) return from;
    // The high half of 32 random bits times the span lies below it and favours no number that a player could notice.
    const auto step =
        static_cast<std::int64_t>((Bits() >> 32) * static_cast<std::uint64_t>(span < 0 ? -span : span) >> 32);
    return static_cast<int>(span < 0 ? from - step : from + step);
}

float RandomStream::Float(float from, float to) {
    constexpr int most = (1 << 24) - 1;
    const double part = static_cast<double>(Bits() >> 40) / most;
    return static_cast<float>(from + (static_cast<double>(to) - from) * part);
}

namespace Random {

void Seed(std::uint64_t seed) {
    Current().Seed(seed);
}
int Int(int from, int to) {
    return Current().game.Int(from, to);
}
float Float(float from, float to) {
    return Current().game.Float(from, to);
}
RandomStream& Cosmetic() {
    return Current().cosmetic;
}

std::string Guid() {
    std::string bytes;
    for (int i = 0; i < 2; ++i) {
        const std::uint64_t bits = Current().names.Bits();
        for (int shift = 56; shift >= 0; shift -= 8) bytes += static_cast<char>(bits >> shift);
    }
    bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);  // version 4: made by chance
    bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
    std::string text = Crypto::ToHex(bytes);
    for (const std::size_t place : {8, 13, 18, 23}) text.insert(place, "-");
    return text;
}

}  // namespace Random
}  // namespace Engine
