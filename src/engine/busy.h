#pragma once

// Holds a flag up while something is under way, until its end, however that comes.
class Busy {
 public:
  explicit Busy(bool& flag) : flag_(flag) { flag = true; }
  ~Busy() { flag_ = false; }
  Busy(const Busy&) = delete;

 private:
  bool& flag_;
};
