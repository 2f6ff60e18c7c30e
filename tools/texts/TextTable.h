#pragma once

#include <map>
#include <string>
#include <vector>

// The texts of many small tables, to be written as one.
class TextTable {
public:
    // Throws a std::runtime_error that names file and line.
    void Add(const std::string& file, const std::string& table);
    // Sorted by key. The last column is TEST: the English texts, a third longer.
    std::string ToText() const;

private:
    struct Row {
        std::string place;
        std::map<std::string, std::string> texts;  // by language
    };

    std::vector<std::string> languages{"ENGLISH"};
    std::map<std::string, Row> rows;
};
