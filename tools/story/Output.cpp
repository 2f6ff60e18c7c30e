/*
 * Collects the steps of a scene as JSON nodes, links them through the ports of earlier nodes, and
 * copies the finished graph into the output under its path, next to the texts, which are stored by
 * key.
 */
#include "story/Output.h"

namespace Story {

Json Reference(const std::string& path) {
    return {{"assetGUID", path}};
}

Json ToJson(Engine::Vector3 vector) {
    // Keeps three decimals: 1.23456 becomes 1.235.
    const auto rounded = [](double value) { return std::round(value * 1000) / 1000; };
    return {rounded(vector.x), rounded(vector.y), rounded(vector.z)};
}

std::string Output::AddText(const Line& line, const std::string& bundle, const std::string& key,
                            const std::string& text) {
    if (!texts.emplace(key, Text{bundle, text}).second) line.Fail("the text " + key + " is there already");
    return key;
}

int Graph::Add(const Line& line, const std::string& nodeClass, Json members, const Ends& after, std::string name) {
    const int index = int(nodes.size());
    if (name.empty()) name = std::to_string(index) + "_" + line.words.front();
    // On a clash the failed emplace leaves the older entry, so places[name] tells the line that
    // took the name first.
    if (!places.emplace(name, line.place).second) line.Fail("\"" + name + "\" stands in " + places[name] + " already");
    Json& node = nodes.emplace_back(Json{{"class", nodeClass}, {"name", name}, {"nodeGuid", name}});
    if (members.is_object()) node.update(members);
    Connect(after, index);
    return index;
}

void Graph::Connect(const Ends& from, int to) {
    // The target must already be in nodes, since Inside reads its name from there.
    for (const End& end : from) nodes[end.node]["connections"][end.port].push_back(Inside(to));
}

void Graph::WriteTo(Output& output, const std::string& bundle) const {
    Json content = head;
    content["nodes"] = nodes;
    output.files[path] = {bundle, std::move(content), places};
}

}  // namespace Story
