#include <gtest/gtest.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <cstdlib>

namespace quillon {
namespace {

/// The game's tests write the players' data into memory if there is room: they would wait for a disk longer than they
/// work. What a disk does with files is seen by the engine's tests, which stay there.
class DataInMemory : public testing::Environment {
  void SetUp() override {
    constexpr const char* memory = "/dev/shm";
    constexpr unsigned long wanted = 1 << 30;
    struct statvfs facts;
    const bool isFit = access(memory, W_OK) == 0 && statvfs(memory, &facts) == 0 &&
                       facts.f_bavail >= wanted / facts.f_frsize && !(facts.f_flag & ST_NOEXEC);
    if (isFit) setenv("TMPDIR", memory, 0);
  }
};

const testing::Environment* const Registered = testing::AddGlobalTestEnvironment(new DataInMemory);

}  // namespace
}  // namespace quillon
