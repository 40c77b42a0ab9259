// Starts the game.

int main() {
    return 0;
}
