#pragma once

#include "net/server_request.h"

// Carries out a research. Price and reward are those in the table.
struct ResearchReward : ServerRequest<ResearchReward> {
  int research_id = 0;
  FIELDS_WITH(HttpHandler, research_id)

  static void Request(int goal, const Callback& callback) { Post({{"research_id", goal}}, callback); }
  void Succeed() override;
};
