#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include <minizip/zip.h>

// Writes an archive of these names and contents.
inline void Zip(const std::string& archive, std::initializer_list<std::pair<const char*, std::string>> entries) {
    const zipFile zip = zipOpen64(archive.c_str(), APPEND_STATUS_CREATE);
    for (const auto& [name, content] : entries) {
        zipOpenNewFileInZip(zip, name, nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, Z_DEFAULT_COMPRESSION);
        zipWriteInFileInZip(zip, content.data(), static_cast<unsigned>(content.size()));
        zipCloseFileInZip(zip);
    }
    zipClose(zip, nullptr);
}
