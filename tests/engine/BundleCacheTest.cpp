/*
 * Checks a bundle cache in a real temporary folder: what it takes in, how it links a file instead
 * of copying it, and what it deletes by version and by age. The clock is set to a fixed date, so
 * the tests age bundles through Clock::Advance, and the fixture hands the clock back to the system
 * afterwards.
 */
#include "engine/system/BundleCache.h"

#include <gtest/gtest.h>

#include "engine/TemporaryFolder.h"
#include "engine/system/Clock.h"
#include "engine/system/Crypto.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

using namespace Engine;

class BundleCacheTest : public testing::Test {
protected:
    BundleCacheTest() { Clock::Set(Clock::ToTicks({2030, 1, 1})); }
    ~BundleCacheTest() override { Clock::FollowSystem(); }

    // The checksum fits the content, so a refusal has to come from the name or the hash.
    bool Store(const std::string& name, const std::string& hash) {
        return cache.Store(name, hash, name + hash, Crypto::Crc32(name + hash)) == BundleCache::Outcome::Stored;
    }

    const std::string a = std::string(32, 'a'), b = std::string(32, 'b');
    // Must be declared before the cache, whose path is built from it and which is destroyed first.
    TemporaryFolder folder;
    BundleCache cache{folder / "cache"};
};

TEST_F(BundleCacheTest, TakesOnlyWholeBundlesWithFitNames) {
    ASSERT_TRUE(cache.IsValid());
    EXPECT_TRUE(Store("remote/chapter 2", a));
    EXPECT_EQ(Files::ReadBytes(folder / ("cache/remote/chapter 2/" + a + "/__data")), "remote/chapter 2" + a);
    EXPECT_FALSE(cache.Contains("remote/chapter 2", b));

    Log::Capture log;
    EXPECT_EQ(cache.Store("remote/broken", a, "half a fil", Crypto::Crc32("half a file")),
              BundleCache::Outcome::Refused);
    EXPECT_FALSE(cache.Contains("remote/broken", a));

    // A real file where "../outside" leads, so Contains would find it if it followed such a name.
    Files::Write(folder / ("outside/" + a + "/__data"), "x");
    for (const char* name : {"", "/etc", "../outside", "x/../../outside", "x//y", "./x", "x/."}) {
        EXPECT_FALSE(Store(name, a)) << name;
        EXPECT_FALSE(cache.Contains(name, a)) << name;
    }
    for (const std::string& hash : {std::string(), std::string(".."), a.substr(1), a + "a", "../" + a.substr(3)}) {
        EXPECT_FALSE(Store("x", hash)) << hash;
    }
    // One broken bundle, seven names and five hashes make 13; the Contains calls log nothing.
    EXPECT_EQ(log.Errors(), 13);
    EXPECT_EQ(Files::List(folder / "cache"), std::vector<std::string>{"remote"});
}

TEST_F(BundleCacheTest, AFileOnTheSameDiskGetsASecondName) {
    const std::string shipped = folder / "shipped";
    Files::Write(shipped, "content");
    Store("map", a);
    EXPECT_FALSE(cache.StoreLink("map", a, folder / "missing"));
    EXPECT_TRUE(cache.Contains("map", a));
    ASSERT_TRUE(cache.StoreLink("map", a, shipped));
    // Linking over an entry that is already this very file has to succeed as well.
    ASSERT_TRUE(cache.StoreLink("map", a, shipped));
    EXPECT_TRUE(Files::IsSame(cache.Find("map", a).value(), shipped));
    EXPECT_EQ(Files::List(folder / ("cache/map/" + a)), std::vector<std::string>{"__data"});

    const auto written = Files::LastWriteTime(shipped);
    Clock::Advance(100);
    // Bundle and shipped file are one file on disk with one time stamp, so the use must be noted
    // without touching it.
    cache.MarkUsed("map", a);
    cache.DeleteUnused(50);
    EXPECT_TRUE(cache.Contains("map", a));
    EXPECT_EQ(Files::LastWriteTime(shipped), written) << "what ships is never touched";
}

TEST_F(BundleCacheTest, ForgetsWhatIsOldAndNothingElse) {
    Store("map", a);
    Store("map", b);
    Store("map/hall", a);
    // "map/hall" lies in a folder below "map" but is a bundle of its own, not a version of it.
    cache.DeleteOtherVersions("map", b);
    EXPECT_FALSE(cache.Contains("map", a));
    EXPECT_TRUE(cache.Contains("map", b));
    EXPECT_TRUE(cache.Contains("map/hall", a));

    Clock::Advance(100);
    cache.MarkUsed("map", b);
    Clock::Advance(100);
    // "map" was used 100 ago and stays; "map/hall" has lain unused for 200 and goes.
    cache.DeleteUnused(150);
    EXPECT_TRUE(cache.Contains("map", b));
    EXPECT_FALSE(cache.Contains("map/hall", a));

    cache.SetExpiration(50);
    // The limit of 50 has taken effect by the time this is stored: "map" is 100 old.
    Store("new", a);
    EXPECT_FALSE(cache.Contains("map", b));
    EXPECT_TRUE(cache.Contains("new", a));
}
