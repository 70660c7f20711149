// Sparks around a button of the display; fits DisplayButton::made.
#pragma once

class Node;

void addGlow(Node& button);
