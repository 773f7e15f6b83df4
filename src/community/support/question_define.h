// What an inquiry to the support is about, and how far it has come.
#pragma once

struct QuestionDefine {
  enum class QuestionSort {
    Account = 0,
    ConnectAndExecute = 1,
    Payment = 2,
    Bug = 3,
    Restore = 4,
    Suggest = 5,
    Event = 6,
    Etc = 7,
  };
  enum class QuestionState { NoCheck = 1, Check = 2, Check2 = 3, answer = 4 };
};
