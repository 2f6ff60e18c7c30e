/*
 * Makes a picture self-contained: an href to another .svg file becomes a reference to a copy of
 * that file inside the picture. Compose hands the picture's text to Redirect, which asks Borrow
 * for the prefix of each file it meets. Borrow reads the file, prefixes its ids and calls Redirect
 * on it in turn, so borrowing can be nested. The copies gather in definitions, which Compose puts
 * before the last closing svg tag, and the paths in borrowed.
 */
#include "Composer.h"

#include <fstream>
#include <map>
#include <stdexcept>
#include <vector>

namespace fs = std::filesystem;

namespace Atlas {
namespace {

std::string ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

fs::path Find(const std::string& name, const fs::path& assets) {
    if (fs::exists(assets / name)) return assets / name;
    // With an error code, a missing Bundles folder gives an empty loop instead of its own
    // exception.
    std::error_code noBundles;
    for (const auto& group : fs::directory_iterator(assets / "Bundles", noBundles)) {
        if (!group.is_directory()) continue;
        for (const auto& bundle : fs::directory_iterator(group)) {
            if (fs::exists(bundle.path() / name)) return bundle.path() / name;
        }
    }
    throw std::runtime_error("borrows from " + name + ", which does not exist");
}

void InsertBehindAll(std::string& text, std::string_view mark, const std::string& insertion) {
    for (size_t at = 0; (at = text.find(mark, at)) != std::string::npos; at += insertion.size()) {
        text.insert(at += mark.size(), insertion);
    }
}

// "Old=New" draws one part of a picture wherever it uses another.
void ExchangePart(std::string& svg, const std::string& exchange) {
    const size_t equals = exchange.find('=');
    // The closing quote is part of the search, so exchanging Eyes leaves a reference to EyesLeft
    // alone.
    const std::string used = "href=\"#" + exchange.substr(0, equals) + '"';
    if (equals == std::string::npos || svg.find(used) == std::string::npos) {
        throw std::runtime_error("can't exchange " + exchange + " in what it borrows");
    }
    const std::string instead = "href=\"#" + exchange.substr(equals + 1) + '"';
    for (size_t at = 0; (at = svg.find(used, at)) != std::string::npos; at += instead.size()) {
        svg.replace(at, used.size(), instead);
    }
}

// Each borrowed file becomes a definition in the picture, with a prefix before its ids so that none of them meet.
class Composer {
public:
    explicit Composer(fs::path assets) : assets(std::move(assets)) {}

    void Redirect(std::string& svg) {
        constexpr std::string_view mark = "href=\"";
        for (size_t at = 0; (at = svg.find(mark, at)) != std::string::npos;) {
            at += mark.size();
            const std::string target = svg.substr(at, svg.find('"', at) - at);
            const size_t hash = target.find('#');
            const std::string file = target.substr(0, hash);
            if (!file.substr(0, file.find('?')).ends_with(".svg")) continue;
            const std::string part = hash == std::string::npos ? "" : target.substr(hash + 1);
            // "Hat.svg#Brim" becomes "#borrowed0-Brim" if Hat.svg is borrowed first. Without a
            // part "#borrowed0-" remains, the id of the group that Borrow puts around the whole
            // file.
            svg.replace(at, target.size(), "#" + Borrow(file) + part);
        }
    }

    std::string definitions;
    std::set<fs::path> borrowed;

private:
    std::string Borrow(const std::string& nameAndExchange) {
        // The key includes the exchange, so one file with two exchanges gives two copies. It is
        // entered before the file is read: files that borrow from each other find it and the
        // recursion ends.
        const auto [known, isNew] =
            prefixes.try_emplace(nameAndExchange, "borrowed" + std::to_string(prefixes.size()) + "-");
        const std::string prefix = known->second;
        if (!isNew) return prefix;
        const size_t question = nameAndExchange.find('?');
        const std::string name = nameAndExchange.substr(0, question);
        const fs::path file = Find(name, assets);
        borrowed.insert(file);
        std::string svg = ReadFile(file);
        const size_t root = svg.find("<svg");
        if (root == std::string::npos) throw std::runtime_error("borrows from " + name + ", which is no picture");
        // An XML declaration or doctype can't stand inside another picture.
        svg.erase(0, root);
        // An exchange names the file's own ids, so it comes before the prefixing. Redirect comes
        // after, or the references it makes would get this prefix on top of their own.
        if (question != std::string::npos) ExchangePart(svg, nameAndExchange.substr(question + 1));
        for (const std::string_view mark : {" id=\"", "url(#", "href=\"#"}) InsertBehindAll(svg, mark, prefix);
        Redirect(svg);
        definitions += "<g id=\"" + prefix + "\">" + svg + "</g>";
        return prefix;
    }

    fs::path assets;
    std::map<std::string, std::string> prefixes;
};

}  // namespace

Composed Compose(const fs::path& file, const fs::path& assets) {
    std::string svg = ReadFile(file);
    Composer composer(assets);
    composer.Redirect(svg);
    const size_t end = svg.rfind("</svg>");
    if (!composer.borrowed.empty() && end != std::string::npos) {
        svg.insert(end, "<defs>" + composer.definitions + "</defs>");
    }
    return {std::move(svg), std::move(composer.borrowed)};
}

}  // namespace Atlas
