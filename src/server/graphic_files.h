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
  // The list names each file once, in each of its qualities.
  GraphicFiles(const std::filesystem::path& folder, Tables::Schema::FilesWithQualityT all);

  // The list for one quality: each picture in the best that isn't above it, or else in the lowest.
  Tables::Schema::FilesWithQualityT ListFor(std::uint16_t quality) const;
  // Another number whenever the files are others.
  std::int64_t Version() const { return _version; }

  // Read when a client wants it for the first time: most have all of them already.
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
