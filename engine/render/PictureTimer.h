#pragma once
// PictureTimer: asks the graphics card how long it works at what is drawn until the end of the block, and tells
// FrameTimer when the answer is there, some frames later. Never waits for it. One at a time.

namespace engine {

class PictureTimer {
public:
    PictureTimer();
    ~PictureTimer();
    PictureTimer(const PictureTimer&) = delete;
    PictureTimer& operator=(const PictureTimer&) = delete;

private:
    bool _isAsking = false;
};

} // namespace engine
