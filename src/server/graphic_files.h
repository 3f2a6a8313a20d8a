#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>

#include "server/server_data_generated.h"
#include "server/static_data.h"

namespace Brannick::Server {

// The pictures of the game, which clients download by the names in their list.
class GraphicFiles {
 public:
  // `all` names each file once. A picture has a file for each of its qualities.
  GraphicFiles(const std::filesystem::path& folder, Tables::Schema::FilesWithQualityT all);

  // Returns the list of pictures for one quality. If a picture doesn't exist in this quality, the
  // list contains the next lower one, or if there is none, the picture's lowest quality.
  Tables::Schema::FilesWithQualityT ListFor(std::uint16_t quality) const;
  // Returns a number that changes with the list of files.
  std::int64_t Version() const { return _version; }

  // Returns null if there is no such file. Reads a file only when a client asks for it, because
  // most clients have all files already.
  const Bytes* FindFile(const std::string& name) const;

 private:
  struct File {
    std::filesystem::path Path;
    Bytes Content;  // empty until it is read
  };

  Tables::Schema::FilesWithQualityT _all;
  mutable std::map<std::string, File> _files;
  std::int64_t _version = 0;
};

}  // namespace Brannick::Server
