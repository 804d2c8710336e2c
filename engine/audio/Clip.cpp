#include "engine/audio/Clip.h"

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

#include <map>
#include <memory>
#include <stdexcept>

#include "base/Log.h"
#include "base/SharedTask.h"
#include "engine/platform/Files.h"

namespace engine {
namespace {
constexpr float longest = 10;  // seconds; longer clips are not kept decoded
}

Clip& Clip::Named(const std::string& name) {
  static auto& all = *new std::map<std::string, std::unique_ptr<Clip>>;  // never destroyed: threads may still play
  std::unique_ptr<Clip>& clip = all[name];
  if (!clip) {
    clip.reset(new Clip(name));
    const auto load = [](Clip* fresh) -> base::SharedTask<> {
      co_await base::OnWorker();
      fresh->Load();
    };
    base::Launch("sound " + name, load(clip.get()));
  }
  return *clip;
}

void Clip::Load() {
  try {
    Decode();
    state_ = State::Ready;
  } catch (const std::exception& error) {
    base::LogError("sound {}: {}", name_, error.what());
    state_ = State::Missing;
  }
}

void Clip::Decode() {
  file_ = Files::ReadAsset("sounds/" + name_ + ".ogg");
  decoder_ = stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(file_.data()),
                                    static_cast<int>(file_.size()), nullptr, nullptr);
  if (!decoder_) throw std::runtime_error("the file's content is not Ogg Vorbis");
  rate_ = static_cast<int>(stb_vorbis_get_info(decoder_).sample_rate);
  seconds_ = stb_vorbis_stream_length_in_seconds(decoder_);
  if (seconds_ > longest) return;

  frames_.resize(stb_vorbis_stream_length_in_samples(decoder_));
  std::size_t place = 0;
  frames_.resize(static_cast<std::size_t>(Read(frames_.data(), static_cast<int>(frames_.size()), place, this)));
  stb_vorbis_close(std::exchange(decoder_, nullptr));
  file_ = std::string();
}

int Clip::Read(SoundFrame* frames, int count, std::size_t& place, const void* reader) {
  if (state_ == State::Missing) return 0;
  int done = 0;
  if (decoder_) {
    if (place == 0) {
      reader_ = reader;
      stb_vorbis_seek_start(decoder_);
    }
    if (reader_ != reader) return -1;
    while (done < count) {
      const int got = stb_vorbis_get_samples_short_interleaved(decoder_, 2, frames[done].data(), 2 * (count - done));
      if (got == 0) break;
      done += got;
    }
  } else {
    done = static_cast<int>(std::min(static_cast<std::size_t>(count), frames_.size() - place));
    std::copy_n(frames_.data() + place, done, frames);
  }
  place += static_cast<std::size_t>(done);
  return done;
}

}  // namespace engine
