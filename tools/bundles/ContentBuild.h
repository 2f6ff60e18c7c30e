#pragma once

#include <string>
#include <vector>

// Packs the content bundles. Each folder FOLDER/<group>/<name> holds what goes into the bundle "<group>/<name>", as it
// stands in the content folder; the same bundle may have files in several folders. "Server.json" in a folder says where
// the content server is. Throws when something is wrong with the content.
//
// CONTENT then holds the list of all bundles, "AssetBundlesDatabase", and in its folder "Bundles" those of the group
// "packedinbuild", which ship with the game. SERVER holds everything that belongs on the content server, which can be
// any file server.
void BuildBundles(const std::vector<std::string>& folders, const std::string& content, const std::string& server);
