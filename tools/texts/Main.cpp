// texts OUTPUT TABLES...: joins the tables into one.
#include <fstream>
#include <iostream>
#include <iterator>

#include "TextTable.h"

// Returns 0 when the table is written, 1 on a fault and 2 on wrong usage.
int main(int count, char** arguments) {
    if (count < 3) {
        std::cerr << "usage: texts OUTPUT TABLES...\n";
        return 2;
    }
    try {
        TextTable table;
        for (int i = 2; i < count; i++) {
            // A file that can't be opened reads as empty text, which Add then refuses for its
            // missing header.
            std::ifstream file(arguments[i]);
            table.Add(arguments[i], {std::istreambuf_iterator<char>(file), {}});
        }
        // Opened only after all tables are joined, because opening empties the old output.
        std::ofstream output(arguments[1]);
        if (output << table.ToText() << std::flush) return 0;
        std::cerr << arguments[1] << " can't be written\n";
    } catch (const std::exception& fault) {
        std::cerr << fault.what() << "\n";
    }
    return 1;
}
