// The computer's sound device.
#include "platform/window/speaker.h"

#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "platform/device/device.h"
#include "platform/frame/runtime.h"

namespace Platform {
namespace {

using namespace std::chrono_literals;

// A sound server that takes connections and never answers.
class HangingSoundServer {
 public:
  explicit HangingSoundServer(const std::string& file) {
    std::filesystem::remove(file);
    sockaddr_un address = {.sun_family = AF_UNIX, .sun_path = {}};
    file.copy(address.sun_path, sizeof(address.sun_path) - 1);
    EXPECT_EQ(bind(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0);
    EXPECT_EQ(listen(_socket, 4), 0);
  }
  HangingSoundServer(const HangingSoundServer&) = delete;
  HangingSoundServer& operator=(const HangingSoundServer&) = delete;
  ~HangingSoundServer() { close(_socket); }

  bool WaitForClient(std::chrono::milliseconds longest) const {
    pollfd waiting = {.fd = _socket, .events = POLLIN, .revents = 0};
    return poll(&waiting, 1, static_cast<int>(longest.count())) > 0;
  }

 private:
  const int _socket = socket(AF_UNIX, SOCK_STREAM, 0);
};

TEST(SpeakerTest, NeverWaitsForASoundServerThatHangs) {
  const std::string file = TemporaryFolder() / ("sound-" + std::to_string(getpid()));
  const HangingSoundServer server(file);
  setenv("SDL_AUDIODRIVER", "pulseaudio", 1);
  setenv("PULSE_SERVER", ("unix:" + file).c_str(), 1);
  const Runtime runtime;
  const auto start = std::chrono::steady_clock::now();
  auto speaker = OpenSpeaker();
  const auto opened = std::chrono::steady_clock::now();
  if (!speaker || !server.WaitForClient(5s)) GTEST_SKIP() << "SDL has no PulseAudio here";
  const auto end = std::chrono::steady_clock::now();
  speaker.reset();
  EXPECT_LT(opened - start, 1s);
  EXPECT_LT(std::chrono::steady_clock::now() - end, 1s);
}

}  // namespace
}  // namespace Platform
