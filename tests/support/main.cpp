#include <gtest/gtest.h>

#include "support/ui_script.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  UiScript_Begin();
  return RUN_ALL_TESTS();
}
