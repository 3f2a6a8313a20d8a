#include "net/contract/network_communicator.h"

#include "base/format.h"

namespace Brannick::Net {

std::string DownloadProgress::ToString() const {
  return Base::Format("completed: {0}\ndownloaded: {1}\ntotal: {2}\npct: {3}", Completed,
                      DownloadedBytes, TotalBytesToDownload, Pct);
}

}  // namespace Brannick::Net
