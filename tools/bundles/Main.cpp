// bundles CONTENT SERVER FOLDER...: packs the content bundles. See ContentBuild.h.
#include <exception>
#include <iostream>

#include "bundles/ContentBuild.h"

int main(int count, char** arguments) {
    if (count < 4) {
        std::cerr << "usage: bundles CONTENT SERVER FOLDER...\n";
        return 2;
    }
    try {
        BuildBundles({arguments + 3, arguments + count}, arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "error: " << error.what() << "\n";
        return 1;
    }
}
