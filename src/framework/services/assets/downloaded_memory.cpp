#include "framework/services/assets/downloaded_memory.h"

#include <atomic>

namespace Ostrel::Vantic::Assets {
namespace {

constexpr uint64_t kMaxBytes = 1 << 30;

// The number of reserved bytes. It counts for the whole process, because assets may outlive a run
// of the game.
std::atomic<uint64_t> taken = 0;

struct Share {
  explicit Share(uint64_t bytes) : Bytes(bytes) { taken += bytes; }
  Share(const Share&) = delete;
  Share& operator=(const Share&) = delete;
  ~Share() { taken -= Bytes; }

  const uint64_t Bytes;
};

}  // namespace

std::shared_ptr<const void> TakeDownloadedMemory(uint64_t bytes) {
  if (bytes > kMaxBytes) return nullptr;
  auto share = std::make_shared<const Share>(bytes);
  return taken <= kMaxBytes ? std::move(share) : nullptr;
}

std::optional<Platform::Bitmap> DecodeDownloadedPng(const std::vector<uint8_t>& bytes) {
  const auto size = Platform::MeasurePng(bytes);
  if (!size) return {};
  auto memory = TakeDownloadedMemory(uint64_t{4} * static_cast<uint64_t>(size->Width) *
                                     static_cast<uint64_t>(size->Height));
  auto image = memory ? Platform::DecodePng(bytes) : std::nullopt;
  if (image) image->Memory = std::move(memory);
  return image;
}

}  // namespace Ostrel::Vantic::Assets
