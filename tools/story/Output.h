#pragma once

#include <deque>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/register/Types.h"
#include "story/Script.h"

namespace Story {

using Engine::Json;

Json Reference(const std::string& path);
Json ToJson(Engine::Vector3 vector);

// What the scripts become.
struct Output {
    struct File {
        std::string bundle;  // "chapter2"
        Json content;
        std::map<std::string, std::string> places;  // of a graph: the line from which each node comes
    };

    struct Text {
        std::string bundle;
        std::string english;
    };

    std::map<std::string, File> files;  // by path
    std::map<std::string, Text> texts;  // by key

    // Gives the key.
    std::string AddText(const Line& line, const std::string& bundle, const std::string& key, const std::string& text);
};

// A graph while it is written.
class Graph {
public:
    struct End {
        int node;
        std::string port = "output";
    };
    // The outputs that nothing follows yet.
    using Ends = std::vector<End>;

    Graph(std::string path, Json head) : path(std::move(path)), head(std::move(head)) {}

    // Without a name it gets a number, which changes with the script.
    int Add(const Line& line, const std::string& nodeClass, Json members, const Ends& after, std::string name = {});
    void Connect(const Ends& from, int to);
    Json& operator[](int node) { return nodes[node]; }
    // How this graph's own nodes, and those of others, refer to one.
    std::string Inside(int node) const { return "@" + nodes[node]["name"].get<std::string>(); }
    std::string Outside(int node) const { return path + Inside(node); }

    void WriteTo(Output& output, const std::string& bundle) const;

private:
    std::string path;
    Json head;
    std::deque<Json> nodes;
    std::map<std::string, std::string> places;
};

}  // namespace Story
