#include "app/Program.h"

int main(int argumentCount, char** arguments) { return app::Run(argumentCount, arguments); }
